// @vitest-environment jsdom
import { act, cleanup, renderHook } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import type { TasmiReport } from '@/core/hifz/report';
import { dayNumberOf } from '@/core/prayer/civil-date';
import { hifz } from '../hifz';
import { useMarking } from './use-marking';

afterEach(cleanup);

test('a part that goes well after all needn’t be repeated tomorrow', () => {
  const parts = [
    { surah: 98, from: 1, to: 8 },
    { surah: 99, from: 6, to: 8 },
  ];
  const { result } = renderHook(() => useMarking('old', parts, 20_000, () => {}));
  act(() => result.current.report('stumbled'));
  act(() => result.current.next?.onPress());
  act(() => result.current.report('stumbled'));
  expect(hifz.read().again.old?.portions).toEqual(parts);
  act(() => result.current.report('clean'));
  expect(hifz.read().again.old?.portions).toEqual([parts[0]]);
});

test('a revision that was left goes on with the first part that wasn’t recited to its end', () => {
  const parts = [1, 97, 98, 99].map((surah) => ({ surah, from: 1, to: 5 }));
  const at = new Date(2026, 2, 4, 18).getTime();
  const recited = (part: number, to: number, corrected = 0) =>
    hifz.record({
      range: parts[part],
      reached: to,
      corrected,
      prompted: 0,
      unheard: 0,
      ayahs: [],
      words: [],
      at: at + part,
    } as unknown as TasmiReport);
  recited(0, 5, 1);
  recited(1, 5);
  recited(2, 3);
  const day = dayNumberOf(new Date(at));
  const open = (on: number) => renderHook(() => useMarking('old', parts, on, () => {})).result;
  expect(open(day + 1).current.part).toBe(0);
  const { current } = open(day);
  expect(current.part).toBe(2);
  act(() => current.finish('stumbled'));
  expect(hifz.read().again.old?.portions).toEqual([parts[0], parts[2], parts[3]]);
  expect(open(day).current.part).toBe(0);
});
