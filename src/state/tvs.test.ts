// @vitest-environment jsdom
import 'fake-indexeddb/auto';
import { expect, test, vi } from 'vitest';
import { runDueTimers } from '@/src/platform/background-timers';
import { tvs } from './tvs';

test('a TV’s open page asks for nothing while the phone plays a surah with its screen off', async () => {
  const asked = vi.fn(async () => Response.json({}));
  vi.stubGlobal('fetch', asked);
  const tv = '0123456789abcdef';
  const pairing = {
    tv,
    secret: '0123456789abcdef0123456789abcdef',
    name: 'Hall',
    ip: '',
    mac: '',
    pairedAt: '',
  };
  expect(await tvs.add(pairing)).toBe(true);

  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
  tvs.watch(tv);
  expect(asked).toHaveBeenCalledTimes(1);
  vi.setSystemTime(Date.now() + 60_000); // the phone's timers stand still, but its player goes on
  runDueTimers();
  expect(asked).toHaveBeenCalledTimes(1);
  vi.advanceTimersByTime(15_000);
  expect(asked).toHaveBeenCalledTimes(2);
});
