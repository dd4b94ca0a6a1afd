import { createHash } from 'node:crypto';
import { expect, test } from 'vitest';
import { ADHAN_STYLE_RECORDINGS, styleRecording } from '@/core/other-devices/adhan/style-recordings';
import {
  ADHAN_PHRASES,
  ADHAN_RECORDINGS,
  ADHAN_RESPONSE,
  ADHAN_TEXT_SOURCES,
  cueAt,
  DUA_LINES,
  DUA_RECORDING,
  SALAWAT_LINES,
} from './recordings';

const { standard, fajr } = ADHAN_RECORDINGS;
const { madinah, egyptian } = ADHAN_STYLE_RECORDINGS;

test('the words are the ones that were reported', () => {
  const { tathwib, ...phrases } = ADHAN_PHRASES;
  const texts = {
    adhan: Object.values(phrases),
    tathwib: [tathwib],
    response: [ADHAN_RESPONSE],
    salawat: SALAWAT_LINES,
    dua: DUA_LINES,
  };
  for (const [name, { sha256 }] of Object.entries(ADHAN_TEXT_SOURCES)) {
    const lines = texts[name as keyof typeof texts];
    expect(createHash('sha256').update(lines.join('\n')).digest('hex'), name).toBe(sha256);
  }
});

test('every recording calls its phrases one after the other', () => {
  const recordings = [standard, fajr, madinah.standard, egyptian.standard, egyptian.fajr];
  for (const { cues } of recordings.map((recording) => recording ?? standard)) {
    const bounds = cues.flatMap(({ startMs, endMs }) => [startMs, endMs]);
    expect(bounds).toEqual([...new Set(bounds)].sort((a, b) => a - b));
  }
  expect(fajr.cues.slice(10, 12).map(({ phrase }) => phrase)).toEqual(['tathwib', 'tathwib']);
  expect(styleRecording('madinah', false)).toBe(madinah.standard);
  expect(styleRecording('madinah', true)).toBe(fajr);
});

test.each([
  ['from its first moment on', standard.cues, 20_460, 1],
  ['in the pause after it', standard.cues, 19_000, 0],
  ['past the end', standard.cues, 250_000, 11],
  ['not before the first', DUA_RECORDING.lines, 819, -1],
  ['never without any', [], 5, -1],
])('a phrase is current %s', (_when, spans, ms, index) => {
  expect(cueAt(spans, ms)).toBe(index);
});
