// The keys that sign what the app accepts from its servers. Creates each on first use, outside of the repository. The
// app contains only the public keys.
import { createPrivateKey, createPublicKey, generateKeyPairSync, sign, verify } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { homedir } from 'node:os';
import { join } from 'node:path';

/**
 * `catalog` signs lists of content, `release` new versions of the app, and `invites` the codes for contributing
 * recordings. `contributions` decrypts the recordings.
 */
const TYPES = { catalog: 'ec', release: 'ec', invites: 'ed25519', contributions: 'x25519' };
export const KEYS = Object.keys(TYPES);

const folder = () => process.env.VELMO_KEYS || join(homedir(), '.velmo', 'keys');

export const keyFile = (name) => join(folder(), `${name}.pem`);

/** The public key as a SubjectPublicKeyInfo in base64. */
export const publicHalf = (name) =>
  createPublicKey(privateKey(name)).export({ format: 'der', type: 'spki' }).toString('base64');

/** `ieee-p1363` gives only the two numbers, `der` the form that most libraries need. */
export const signature = (name, text, dsaEncoding) =>
  sign('sha256', Buffer.from(text), { key: privateKey(name), dsaEncoding }).toString('base64');

/** Whether a text was signed with this key. */
export const isSigned = (name, text, given, dsaEncoding) =>
  verify(
    'sha256',
    Buffer.from(text),
    { key: createPublicKey(privateKey(name)), dsaEncoding },
    Buffer.from(given, 'base64'),
  );

/** The 32 bytes of a key that isn't of type `ec`. */
export const secretHalf = (name) =>
  new Uint8Array(privateKey(name).export({ format: 'der', type: 'pkcs8' }).subarray(-32));

function privateKey(name) {
  const file = keyFile(name);
  if (!existsSync(file)) make(file, TYPES[name]);
  return createPrivateKey(readFileSync(file));
}

function make(file, type) {
  const { privateKey } = generateKeyPairSync(type, { namedCurve: 'prime256v1' });
  mkdirSync(folder(), { recursive: true, mode: 0o700 });
  try {
    writeFileSync(file, privateKey.export({ format: 'pem', type: 'pkcs8' }), { flag: 'wx', mode: 0o600 });
  } catch (error) {
    if (error.code !== 'EEXIST') throw error; // another command has just created it
  }
}
