import { expect, test, vi } from 'vitest';
import { registerToastHost, toast } from './toast';

test('the host on top alone shows a message, and the one below goes on with it', () => {
  vi.useFakeTimers();
  const shown: string[] = [];
  const host = (name: string) =>
    registerToastHost({
      show: (text, ms, heard) => {
        shown.push(`${name}: ${text}, ${ms} ms${heard ? ', heard' : ''}`);
        return () => shown.push(`${name}: hidden`);
      },
      offer: () => {},
      lift: () => {},
    });
  host('screen');
  let closeSheet = host('sheet');
  toast('Full', 1000);
  vi.advanceTimersByTime(400);
  closeSheet(true);
  expect(shown.splice(0)).toEqual(['sheet: Full, 1000 ms', 'screen: Full, 600 ms, heard']);

  vi.advanceTimersByTime(600);
  closeSheet = host('sheet');
  closeSheet();
  expect(shown).toEqual([]);

  closeSheet = host('sheet');
  toast('Hold an ayah to open its sheet')();
  closeSheet(true);
  expect(shown).toEqual(['sheet: Hold an ayah to open its sheet, 2500 ms', 'sheet: hidden']);
  vi.useRealTimers();
});
