import 'fake-indexeddb/auto';
import { createHash, generateKeyPairSync, randomBytes, sign } from 'node:crypto';
import { expect, test } from 'vitest';
import { fileSha256, verifyP256Native } from './digests';
import { files } from './files';

const truth = (content: Uint8Array) => createHash('sha256').update(content).digest('hex');

test('digests of files of any size', async () => {
  for (const size of [0, 1, 700_001, 34_000_001]) {
    const bytes = new Uint8Array(randomBytes(size));
    await files.writeBytes('cache/pack', bytes);
    expect(await fileSha256('cache/pack')).toBe(truth(bytes));
  }
  expect(await fileSha256('cache/none')).toBe('');
});

test('only the very text under its own key has a valid signature', () => {
  const pair = () => generateKeyPairSync('ec', { namedCurve: 'prime256v1' });
  const [owner, stranger] = [pair(), pair()];
  const spki = ({ publicKey }: typeof owner) =>
    publicKey.export({ format: 'der', type: 'spki' }).toString('base64');
  // Half of all signatures have a high second number, which is valid, too.
  for (let n = 0; n < 8; n++) {
    const message = `{"serial":${n},"name":"مصحف"}`;
    const signature = sign('sha256', Buffer.from(message), owner.privateKey).toString('base64');
    expect(verifyP256Native(message, signature, spki(owner))).toBe(true);
    expect(verifyP256Native(`${message} `, signature, spki(owner))).toBe(false);
    expect(verifyP256Native(message, signature, spki(stranger))).toBe(false);
  }
  expect(verifyP256Native('text', 'no signature', 'no key')).toBe(false);
});
