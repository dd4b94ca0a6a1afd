// @vitest-environment jsdom
import { act, cleanup, renderHook } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import type { TasmiReport } from '@/core/hifz/report';
import { DAY_MS } from '@/core/numbers';
import { dayNumberOf } from '@/core/prayer/civil-date';
import { hifz } from '../hifz';
import { useMarking } from './use-marking';

afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

test('a part that goes well after all needn’t be repeated tomorrow', () => {
  const parts = [
    { surah: 98, from: 1, to: 8 },
    { surah: 99, from: 6, to: 8 },
  ];
  const { result } = renderHook(() => useMarking('old', parts, new Date(), () => {}));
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
  vi.useFakeTimers({ now: at });
  const open = (begunAt: number) =>
    renderHook(() => useMarking('old', parts, new Date(begunAt), () => {})).result;
  expect(open(at + DAY_MS).current.part).toBe(0);
  const { current } = open(at);
  expect(current.part).toBe(2);
  act(() => current.finish('stumbled'));
  expect(hifz.read().again.old?.portions).toEqual([parts[0], parts[2], parts[3]]);
  expect(open(at).current.part).toBe(0);
});

test.each([
  ['that ends after midnight belongs to the evening', 0, 20, 4],
  ['that was left overnight belongs to the morning', 6, 30, 5],
])('a revision %s', (_, hour, minute, day) => {
  const begunAt = new Date(2026, 2, 4, 23, 30);
  const { result } = renderHook(() =>
    useMarking('recent', [{ surah: 114, from: 1, to: 6 }], begunAt, () => {}),
  );
  vi.useFakeTimers({ now: new Date(2026, 2, 5, hour, minute) });
  act(() => result.current.finish('clean'));
  expect(Object.keys(hifz.read().rev)).toContain(String(dayNumberOf(new Date(2026, 2, day))));
});

test('a report that is closed on the next morning stays with the evening', () => {
  const evening = new Date(2026, 3, 4, 21);
  vi.useFakeTimers({ now: evening });
  const parts = [{ surah: 114, from: 1, to: 6 }];
  const { result } = renderHook(() => useMarking('recent', parts, evening, () => {}));
  act(() => result.current.report('stumbled'));
  vi.setSystemTime(new Date(2026, 3, 5, 7));
  act(() => result.current.next?.onPress());
  expect(hifz.read().again.recent?.day).toBe(dayNumberOf(evening));
  act(() => result.current.report('clean'));
  expect(hifz.read().rev[dayNumberOf(new Date())]).toEqual({ recent: 'clean' });
});
