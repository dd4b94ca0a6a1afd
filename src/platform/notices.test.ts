// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type Notice, type NoticeResponse, PLAIN_TAP } from './notices.types';

const DAY = 86_400_000;

class Shown extends EventTarget {
  static permission = 'granted';
  static all: Shown[] = [];
  onclick: ((event: Event) => void) | null = null;
  open = true;
  constructor(
    readonly title: string,
    readonly options: NotificationOptions,
  ) {
    super();
    Shown.all.push(this);
  }
  close() {
    this.open = false;
  }
}

const notice = (id: string, at?: number): Notice => ({
  id,
  at,
  title: id,
  body: '',
  channel: 'adhan',
  sound: null,
  vibration: null,
  data: { silent: id === 'isha' },
});

/** Loads the module as a newly opened page does. */
async function openPage() {
  vi.resetModules();
  const { notices } = await import('./notices.web');
  notices.whileOpen((data) => !data.silent);
  return notices;
}

beforeEach(() => {
  vi.useFakeTimers({ now: Date.UTC(2027, 0, 1) });
  vi.stubGlobal('Notification', Shown);
  vi.spyOn(window, 'focus').mockReturnValue();
  Shown.all = [];
  localStorage.clear();
});
afterEach(() => {
  vi.clearAllTimers();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('notices come at their time, also when a timer cannot wait that long', async () => {
  const notices = await openPage();
  const now = Date.now();
  await notices.schedule(notice('eid', now + 60 * DAY));
  await notices.schedule(notice('isha', now + 2 * DAY));
  await notices.schedule(notice('fajr', now + DAY));
  await notices.schedule(notice('asr', now + DAY));
  await notices.cancel('asr');
  expect([...(await notices.pending())]).toEqual([
    ['eid', now + 60 * DAY],
    ['isha', now + 2 * DAY],
    ['fajr', now + DAY],
  ]);

  vi.advanceTimersByTime(DAY);
  expect(Shown.all.map(({ title }) => title)).toEqual(['fajr']);
  vi.advanceTimersByTime(59 * DAY - 1);
  expect(Shown.all.map(({ title, options }) => [title, options.silent])).toEqual([
    ['fajr', false],
    ['isha', true],
  ]);
  vi.advanceTimersByTime(1);
  expect(Shown.all).toHaveLength(3);
  expect((await notices.pending()).size).toBe(0);
});

test('a page opened again keeps what is to come and lets go what it missed', async () => {
  const before = await openPage();
  await before.schedule(notice('fajr', Date.now() + DAY));
  await before.schedule(notice('isha', Date.now() + 3 * DAY));
  vi.clearAllTimers(); // closes the page
  vi.setSystemTime(Date.now() + 2 * DAY);

  const notices = await openPage();
  expect([...(await notices.pending()).keys()]).toEqual(['isha']);
  vi.advanceTimersByTime(DAY);
  expect(Shown.all.map(({ title }) => title)).toEqual(['isha']);
});

test('a tap is told with its notice and button', async () => {
  const notices = await openPage();
  const told: NoticeResponse[] = [];
  const stop = notices.onResponse((response) => told.push(response));
  await notices.schedule(notice('fast'));
  const [shown] = Shown.all;
  shown.onclick?.(new Event('click'));
  shown.onclick?.(Object.assign(new Event('notificationclick'), { action: 'fast.ok' }));
  stop();
  shown.onclick?.(new Event('click'));
  expect(told.map(({ actionIdentifier }) => actionIdentifier)).toEqual([PLAIN_TAP, 'fast.ok']);
  expect(told[0].notification).toEqual({
    date: Date.now(),
    request: { identifier: 'fast', content: { data: { silent: false } } },
  });
  await notices.dismiss('fast');
  expect(shown.open).toBe(false);
});

test('without permission nothing shows', async () => {
  vi.stubGlobal('Notification', Object.assign(class extends Shown {}, { permission: 'denied' }));
  const notices = await openPage();
  await notices.schedule(notice('fajr'));
  expect(Shown.all).toEqual([]);
  expect(await notices.permission()).toEqual({ granted: false, canAskAgain: false });
});
