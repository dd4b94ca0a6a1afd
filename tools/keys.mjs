// The keys that sign what the app takes from its servers. Each is made when it is first needed, and kept outside of the
// repository; the app carries the public halves alone.
import { createPrivateKey, createPublicKey, generateKeyPairSync, sign } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { homedir } from 'node:os';
import { join } from 'node:path';

/** `catalog` signs lists of content, `release` signs new versions of the app. */
export const KEYS = ['catalog', 'release'];

const folder = () => process.env.VELMO_KEYS ?? join(homedir(), '.velmo', 'keys');

/** As base64 of a SubjectPublicKeyInfo. */
export const publicHalf = (name) =>
  createPublicKey(privateKey(name)).export({ format: 'der', type: 'spki' }).toString('base64');

/** `ieee-p1363` gives the two bare numbers, `der` wraps them as most checks want them. */
export const signature = (name, text, dsaEncoding) =>
  sign('sha256', Buffer.from(text), { key: privateKey(name), dsaEncoding }).toString('base64');

function privateKey(name) {
  const file = join(folder(), `${name}.pem`);
  if (!existsSync(file)) make(file);
  return createPrivateKey(readFileSync(file));
}

function make(file) {
  const { privateKey } = generateKeyPairSync('ec', { namedCurve: 'prime256v1' });
  mkdirSync(folder(), { recursive: true, mode: 0o700 });
  try {
    writeFileSync(file, privateKey.export({ format: 'pem', type: 'pkcs8' }), { flag: 'wx', mode: 0o600 });
  } catch (error) {
    if (error.code !== 'EEXIST') throw error; // another command has just made it
  }
}
