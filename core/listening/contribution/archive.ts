import { concatBytes } from '@noble/hashes/utils.js';

const BLOCK = 512;

export type FileEntry = { name: string; bytes: Uint8Array };

/** For mono sound of 16 bits. */
export function wavHeader(samples: number, sampleRate: number): Uint8Array {
  const header = new DataView(new ArrayBuffer(44));
  const text = (at: number, word: string) => {
    for (const [i, letter] of [...word].entries()) header.setUint8(at + i, letter.charCodeAt(0));
  };
  text(0, 'RIFF');
  header.setUint32(4, 36 + samples * 2, true);
  text(8, 'WAVEfmt ');
  header.setUint32(16, 16, true);
  header.setUint16(20, 1, true);
  header.setUint16(22, 1, true);
  header.setUint32(24, sampleRate, true);
  header.setUint32(28, sampleRate * 2, true);
  header.setUint16(32, 2, true);
  header.setUint16(34, 16, true);
  text(36, 'data');
  header.setUint32(40, samples * 2, true);
  return new Uint8Array(header.buffer);
}

export function pcm16(samples: Float32Array): Uint8Array {
  const view = new DataView(new ArrayBuffer(samples.length * 2));
  for (const [i, sample] of samples.entries()) {
    const held = Math.max(-1, Math.min(1, sample)) || 0;
    view.setInt16(i * 2, held * (held < 0 ? 32_768 : 32_767), true);
  }
  return new Uint8Array(view.buffer);
}

export function tar(entries: readonly FileEntry[], at: number): Uint8Array {
  const blocks = entries.flatMap(({ name, bytes }) => [
    tarHeader(name, bytes.length, at),
    bytes,
    new Uint8Array(-bytes.length & (BLOCK - 1)),
  ]);
  return concatBytes(...blocks, new Uint8Array(2 * BLOCK));
}

function tarHeader(name: string, size: number, at: number): Uint8Array {
  const header = new Uint8Array(BLOCK);
  const text = (from: number, word: string) => {
    for (let i = 0; i < word.length; i++) header[from + i] = word.charCodeAt(i);
  };
  const octal = (value: number, digits: number) => value.toString(8).padStart(digits, '0');
  text(0, name.slice(0, 99));
  text(100, '0000644\0' + '0000000\0' + '0000000\0');
  text(124, `${octal(size, 11)}\0${octal(Math.floor(at / 1000), 11)}\0`);
  text(156, '0');
  text(257, 'ustar\x0000');
  text(148, `${octal(checksum(header), 6)}\0 `);
  return header;
}

export function untar(archive: Uint8Array): FileEntry[] {
  const entries: FileEntry[] = [];
  for (let at = 0; at + BLOCK <= archive.length; ) {
    const header = archive.subarray(at, at + BLOCK);
    if (header.every((byte) => byte === 0)) break;
    const text = (from: number, length: number) =>
      String.fromCharCode(...header.subarray(from, from + length)).split('\0')[0];
    if (Number.parseInt(text(148, 8), 8) !== checksum(header)) throw new Error(`tar: bad checksum at ${at}`);
    const size = Number.parseInt(text(124, 12), 8);
    entries.push({ name: text(0, 100), bytes: archive.slice(at + BLOCK, at + BLOCK + size) });
    at += BLOCK + Math.ceil(size / BLOCK) * BLOCK;
  }
  return entries;
}

/** The checksum's own eight bytes count as blanks. */
const checksum = (header: Uint8Array) =>
  header.reduce((sum, byte, at) => sum + (at >= 148 && at < 156 ? 32 : byte), 0);
