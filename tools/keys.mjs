// The keys that sign what the app takes from its servers. Each is made when it is first needed, and kept outside of the
// repository; the app carries the public halves alone.
import { createPrivateKey, createPublicKey, generateKeyPairSync, sign } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { homedir } from 'node:os';
import { join } from 'node:path';

/**
 * `catalog` signs lists of content, `release` new versions of the app, `invites` the codes of people who may give
 * recordings; with `contributions` the service opens those.
 */
const TYPES = { catalog: 'ec', release: 'ec', invites: 'ed25519', contributions: 'x25519' };
export const KEYS = Object.keys(TYPES);

const folder = () => process.env.VELMO_KEYS ?? join(homedir(), '.velmo', 'keys');

/** As base64 of a SubjectPublicKeyInfo. */
export const publicHalf = (name) =>
  createPublicKey(privateKey(name)).export({ format: 'der', type: 'spki' }).toString('base64');

/** `ieee-p1363` gives the two bare numbers, `der` wraps them as most checks want them. */
export const signature = (name, text, dsaEncoding) =>
  sign('sha256', Buffer.from(text), { key: privateKey(name), dsaEncoding }).toString('base64');

/** The 32 bytes of a key that isn't `ec`. */
export const secretHalf = (name) =>
  new Uint8Array(privateKey(name).export({ format: 'der', type: 'pkcs8' }).subarray(-32));

function privateKey(name) {
  const file = join(folder(), `${name}.pem`);
  if (!existsSync(file)) make(file, TYPES[name]);
  return createPrivateKey(readFileSync(file));
}

function make(file, type) {
  const { privateKey } = generateKeyPairSync(type, { namedCurve: 'prime256v1' });
  mkdirSync(folder(), { recursive: true, mode: 0o700 });
  try {
    writeFileSync(file, privateKey.export({ format: 'pem', type: 'pkcs8' }), { flag: 'wx', mode: 0o600 });
  } catch (error) {
    if (error.code !== 'EEXIST') throw error; // another command has just made it
  }
}
