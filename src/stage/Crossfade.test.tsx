// @vitest-environment jsdom
import { act, cleanup, render } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ClockContext, makeClock } from '@/src/ui/clock';
import { DisplayContext } from '@/src/ui/display';
import { Crossfade } from './Crossfade';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

const ASR = new Date(2027, 0, 1, 15, 0);

/** What is seen right after the words have turned, `minutes` after the clock's last tick, and three seconds later. */
function turned(minutes: number, animation: 'full' | 'reduced' = 'full') {
  const clock = makeClock(ASR);
  const words = (of: string) => (
    <DisplayContext value={{ animation, textSize: 'standard' }}>
      <ClockContext value={clock}>
        <Crossfade value={of}>{(word) => <i>{word}</i>}</Crossfade>
      </ClockContext>
    </DisplayContext>
  );
  const { container, rerender } = render(words('Asr'));
  act(() => clock.set(new Date(Number(ASR) + minutes * 60_000)));
  rerender(words('Maghrib'));
  const soon = container.textContent;
  act(() => vi.advanceTimersByTime(3000));
  return [soon, container.textContent];
}

test('words crossfade into others, except with reduced motion and after a long absence', () => {
  expect(turned(1)).toEqual(['AsrMaghrib', 'Maghrib']);
  expect(turned(1, 'reduced')).toEqual(['Maghrib', 'Maghrib']);
  expect(turned(90)).toEqual(['Maghrib', 'Maghrib']);
});
