import { p256 } from '@noble/curves/nist.js';
import { expect, test } from 'vitest';
import { catalogSignatureDer } from './envelope';
import { readPayload } from './payload';

const SHA = 'ab'.repeat(32);
const pack = {
  id: 'marouni',
  kind: 'recitation',
  voice: 'Sahl Marouni',
  language: 'ar',
  files: '{n}.mp3',
  bitrateKbps: 32,
  credit: 'Recitation',
  source: 'Tones',
  bundled: [],
  location: 'download',
  version: 1,
  downloadBytes: 0,
  leadMs: 0,
};
const layer = {
  id: 'fr',
  kind: 'translation',
  language: 'fr',
  dir: 'ltr',
  name: 'Français',
  source: { name: 'Somebody', licence: 'Free', via: 'A package', url: 'https://example.org/fr', sha256: SHA },
  bytes: 900,
};
const file = { path: 'layers/fr.v2.json', bytes: 8 * 1024 * 1024, sha256: SHA };

function read(packs: unknown[], layers: unknown[] = []) {
  const payload = readPayload(JSON.stringify({ format: 1, serial: 1, issued: 'today', packs, layers }));
  if (typeof payload === 'string') throw new Error(payload);
  return payload;
}

test.each<[object, boolean]>([
  [{}, true],
  [{ files: 'surah-{n}.low.mp3' }, true],
  [{ files: 'a.{n}.mp3' }, false],
  [{ files: '../{n}.mp3' }, false],
  [{ files: '{n}{n}' }, false],
  [{ id: 'off' }, false],
  [{ id: 'Marouni' }, false],
  [{ id: 'a'.repeat(65) }, false],
  [{ bundled: [115] }, false],
  [{ bitrateKbps: 0 }, false],
  [{ version: 1.5 }, false],
  [{ arabicVoice: null }, false],
  [{ preludes: {} }, true],
  [{ preludes: { basmala: 'in/side.mp3' } }, false],
  [{ needs: ['rtl'], minApp: { phone: 120 } }, true],
  [{ needs: ['RTL'] }, false],
  [{ minApp: { phone: '120' } }, false],
  [{ data: { cues: file } }, true],
  [{ data: { cues: { ...file, bytes: file.bytes + 1 } } }, false],
  [{ data: { cues: { ...file, sha256: SHA.toUpperCase() } } }, false],
  ...['/a.json', 'a//b.json', 'a/../b.json', 'a..b.json', 'a/', '.a', 'a/%2e%2e/b'].map(
    (path): [object, boolean] => [{ data: { words: { ...file, path } } }, false],
  ),
])('a voice with %j can be used: %s', (more, usable) => {
  expect(read([{ ...pack, ...more, someday: 1 }]).packs).toEqual(usable ? [{ ...pack, ...more }] : []);
});

test('what this build cannot read falls away alone, and can still be withdrawn', () => {
  const strange = { id: 'strange', kind: 'hologram' };
  const { packs, layers, gone } = read(
    [pack, 7, null, strange, { ...strange, state: 'withdrawn' }, { ...pack, state: 'withdrawn' }],
    [layer, { ...layer, id: 'de', source: { ...layer.source, url: 'http://example.org' } }],
  );
  expect([packs, layers]).toEqual([[pack], [layer]]);
  expect(gone).toEqual({ packs: ['strange', 'marouni'], layers: [] });
});

test('a signature is wrapped as its check wants it, whatever its numbers begin with', () => {
  const heads = [[0, 0, 0x7f], [0x80], [0, 0xff], [1]];
  for (const r of heads) {
    for (const s of heads) {
      const bytes = new Uint8Array(64).fill(0x11);
      bytes.set(r);
      bytes.set(s, 32);
      const der = p256.Signature.fromBytes(bytes, 'compact').toBytes('der');
      expect(catalogSignatureDer(Buffer.from(bytes).toString('base64'))).toBe(
        Buffer.from(der).toString('base64'),
      );
    }
  }
});
