import { expect, test } from 'vitest';
import { dismissesNotice, noticeRoute, type TappedNotice } from './notice-taps';

const MINUTE = 60_000;
const firedAt = Date.UTC(2025, 2, 10, 18);
const home = { to: 'home' };

const adhan = (id: string, sound = 'adhan') => ({
  id,
  data: { kind: 'adhan', prayer: id.split(':')[1], silent: sound !== 'adhan', sound },
});
const maghrib = adhan('2025-03-10:maghrib');
const fajr = adhan('2025-03-10:fajr');
const bare = (id: string) => ({ id, data: {} });

test.each<[string, Pick<TappedNotice, 'id' | 'data'>, number, string | null, unknown]>([
  [
    'an adhan that sounds',
    maghrib,
    2,
    null,
    { to: 'adhan', prayer: 'maghrib', at: '2025-03-10T18:00:00.000Z' },
  ],
  ['an adhan that is over', maghrib, 5, null, home],
  ['the longer adhan of fajr', fajr, 5, null, { to: 'adhan', prayer: 'fajr' }],
  ['a prayer time that only buzzed', adhan('2025-03-10:asr', 'vibrate'), 1, null, home],
  ['an adhan without its data', bare('2025-03-10:asr'), 1, null, home],
  ['make up later', bare('fast:2025-03-10'), 1, 'fast.later', { to: 'fastLater', day: '2025-03-10' }],
  ['make up later, on an odd day', bare('fast:soon'), 1, 'fast.later', home],
  ['alhamdulillah', bare('fast:2025-03-10'), 1, 'fast.ok', null],
  ['the word after iftar', bare('fast:2025-03-10'), 1, null, home],
  ['a plan', bare('plan:r1:2025-03-01:asr'), 1, null, { to: 'plan', reading: 'r1' }],
  ['a plan that is none', bare('plan:r1'), 1, null, home],
  ['the moved place', { id: 'placeMoved', data: { kind: 'placeMoved' } }, 1, null, null],
  ['a notice of no kind', { id: 'x', data: { kind: 'toString' } }, 1, null, null],
])('a tap on %s', (_what, notice, minutes, action, route) => {
  const context = { now: firedAt + minutes * MINUTE, quietNow: false };
  const found = noticeRoute({ ...notice, firedAt, action }, context);
  if (route) expect(found).toMatchObject(route);
  else expect(found).toBeNull();
});

test('in a quiet span no tap starts the adhan; its notice goes all the same', () => {
  const tapped = { ...maghrib, firedAt, action: null };
  expect(noticeRoute(tapped, { now: firedAt, quietNow: true })).toEqual(home);
  expect(dismissesNotice(tapped)).toBe(true);
  expect(dismissesNotice({ ...bare('fast:2025-03-10'), firedAt, action: null })).toBe(false);
});
