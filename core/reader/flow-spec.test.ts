import { expect, test } from 'vitest';
import { flowPieces, flowSpec } from './flow-spec';

test('a sign without letters never begins a line, and each part of the text is found where it is said to be', () => {
  expect(flowPieces(['\u06d6', 'قل', '', '\u06da', '\u200f\ue001', 'هو'])).toEqual([[0], [1, 3], [4], [5]]);

  const words = [
    { text: 'قل', cue: 1 },
    { text: '\u06da', cue: 2 },
    { text: '', cue: 0 },
    {
      text: 'هو',
      cue: 3,
      runs: [
        { text: 'ه', group: null },
        { text: 'و', group: 'ghunnah' as const },
      ],
    },
  ];
  const spec = flowSpec({
    words,
    lead: [{ text: '۞', color: 1, family: 'Signs', id: 7 }],
    tail: [{ text: '١', color: 2 }],
    colorOf: () => 3,
    width: 300,
    family: 'Mushaf',
    size: 28,
    lineHeight: 56,
    color: 0,
  });
  const parts = (list: readonly number[], each: number) =>
    Array.from({ length: list.length / each }, (_, at) => {
      const [start, end, ...said] = list.slice(at * each, (at + 1) * each);
      return [spec.text.slice(start, end), ...said];
    });
  expect(spec.text).toBe('۞\u00a0قل\u00a0\u06da هو\u00a0١');
  expect(parts(spec.words, 2).flat()).toEqual(words.map(({ text }) => text));
  expect(parts(spec.colors, 3)).toEqual([
    ['۞', 1],
    ['و', 3],
    ['١', 2],
  ]);
  expect(parts(spec.faces, 4)).toEqual([['۞', 0, 0]]);
  expect(parts(spec.marks, 3)).toEqual([['۞', 7]]);
});
