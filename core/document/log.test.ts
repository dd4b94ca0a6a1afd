import { beforeEach, expect, test, vi } from 'vitest';
import type { CrashPort } from './crash';

// The log is one for the whole app, so each test starts the app anew.
let { log, logEntries, logText, onLog } = await import('./log');
let { installCrashRecorder } = await import('./crash');
beforeEach(async () => {
  vi.resetModules();
  ({ log, logEntries, logText, onLog } = await import('./log'));
  ({ installCrashRecorder } = await import('./crash'));
});

test('keeps the last 400 events and tells of each', () => {
  const heard = vi.fn();
  const stop = onLog(heard);
  for (let at = 1; at <= 401; at++) log(`event-${at}`);
  stop();
  log('unheard');
  expect(heard).toHaveBeenCalledTimes(401);
  expect(logEntries()).toHaveLength(400);
  expect(logEntries()[0]?.event).toBe('event-3');
});

test('writes any detail as text', () => {
  const circle: Record<string, unknown> = {};
  circle.self = circle;
  const details = [
    undefined,
    null,
    '',
    'stopped',
    0,
    false,
    { which: 'person' },
    circle,
    new Error('no disk'),
  ];
  for (const detail of details) log('x', detail);
  const written = [
    ...Array(3),
    'stopped',
    '0',
    'false',
    '{"which":"person"}',
    '[object Object]',
    'Error: no disk',
  ];
  expect(logEntries().map(({ detail }) => detail)).toEqual(written);
  expect(logText().split('\n')[0]).toMatch(/^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d\.\d{3}Z x$/);
});

test('what one run dies of stands in the log of the next', () => {
  const phone = fakePhone();
  installCrashRecorder(phone);
  log('follow-closed', 'stopped');
  const error = Object.assign(new Error('boom'), { stack: 'Error: boom\n  at first' });
  phone.fail(error, true);
  expect(phone.read()).toMatch(
    /^fatal=true boom\nError: boom\n {2}at first\n--- log ---\n\S+ follow-closed stopped$/,
  );

  phone.write(phone.read() + 'x'.repeat(5000));
  installCrashRecorder(phone);
  expect(phone.read()).toBeNull();
  expect(logEntries().at(-1)).toMatchObject({
    event: 'crash',
    detail: expect.stringMatching(/^fatal=true boom/),
  });
  expect(logEntries().at(-1)?.detail).toHaveLength(4000);
});

test('a broken disk stops neither the start nor the crash', () => {
  const broken = () => {
    throw new Error('no disk');
  };
  const phone = { ...fakePhone(), read: broken, write: broken };
  installCrashRecorder(phone);
  expect(logEntries()).toMatchObject([{ event: 'crash-read-error', detail: 'Error: no disk' }]);
  expect(() => phone.fail('a plain text', false)).not.toThrow();
});

function fakePhone() {
  const disk = new Map<string, string>();
  const told: Parameters<CrashPort['onUncaught']>[0][] = [];
  return {
    read: () => disk.get('crash') ?? null,
    write: (text: string) => void disk.set('crash', text),
    remove: () => void disk.delete('crash'),
    onUncaught: (notify: (typeof told)[0]) => void told.push(notify),
    fail: (error: unknown, fatal: boolean) => told[0]?.(error, fatal),
  };
}
