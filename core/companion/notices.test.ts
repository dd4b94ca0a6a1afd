import { expect, test } from 'vitest';
import { masjidOf } from '@/core/document/masjid';
import { defaultPersonRecords } from '@/core/document/records';
import { movePhoneTo } from '@/core/test-setup';
import { createI18n } from '@/core/text/i18n';
import {
  planAfterIftarNotices,
  planEidPrayerNotices,
  planIftarCountdown,
  planLastTenNotices,
} from './notices';
import { at, from, inChicago } from './sample';

movePhoneTo('America/Chicago');

const records = defaultPersonRecords();
const counting = inChicago({
  fasting: { optIn: true, askedYear: 1447 },
  companion: { level: 'full', asked: true },
});
const input = { settings: counting, i18n: createI18n(), notificationsOn: true, records };
const dates = (list: { id: string }[]) => list.map(({ id }) => id.split(':')[1]);

test('after each iftar of the coming week, until it has been said', () => {
  const now = from('2026-03-01', 'maghrib', 9);
  const notices = planAfterIftarNotices({ ...input, now });
  expect(dates(notices)[0]).toBe('2026-03-01');
  expect(notices).toHaveLength(7);
  expect(notices[0]).toMatchObject({
    at: from('2026-03-01', 'maghrib', 10),
    title: 'Alhamdulillah · Day 12 of Ramadan',
    category: 'fast',
    sound: 'silent',
  });
  expect(dates(planAfterIftarNotices({ ...input, now: from('2026-03-01', 'maghrib', 10) }))[0]).toBe(
    '2026-03-02',
  );
  const kept = { ...records, fasts: { ...records.fasts, keptForLater: ['2026-03-03'] } };
  expect(dates(planAfterIftarNotices({ ...input, now, records: kept }))).not.toContain('2026-03-03');
});

test('on the last ten nights, also for users who don’t count their fasts', () => {
  const notices = planLastTenNotices({ ...input, settings: inChicago(), now: at('2026-03-08', 12) });
  expect(notices.map(({ title, body }) => [title, body.slice(0, 19)]).slice(0, 2)).toEqual([
    ['The 21st night of Ramadan', 'One of the odd nigh'],
    ['The 22nd night of Ramadan', 'One of the last ten'],
  ]);
});

test('the countdown to iftar includes the one that is running', () => {
  const [running] = planIftarCountdown({ ...input, now: from('2026-03-01', 'maghrib', -5) });
  expect(running).toMatchObject({
    id: 'iftar:2026-03-01',
    from: from('2026-03-01', 'maghrib', -60),
    reference: 'Bukhari 5376 · Muslim 2022',
  });
});

test('an hour before the Eid prayer that the user goes to', () => {
  const venue = { name: 'Lake Park', address: '', lat: null, lng: null, outdoor: true };
  const eid = { sessions: [{ prayer: 450 }, { prayer: 510, venue }], going: 1 };
  const settings = inChicago({ masjid: masjidOf({ eidPrayer: 510, eid }) });
  const plan = (now: Date, more: object = {}) => planEidPrayerNotices({ ...input, settings, now, ...more });
  const notice = {
    kind: 'eid',
    id: 'eid:2026-03-20',
    at: at('2026-03-20', 7, 30),
    title: 'Eid prayer at 8:30 AM',
    body: 'Eid al-Fitr · At Lake Park, outdoors',
    sound: 'silent',
    silent: true,
  };
  expect(plan(at('2026-03-14', 12))).toEqual([notice]);
  expect(plan(at('2026-03-20', 7, 29))).toEqual([notice]);
  expect(plan(at('2026-03-20', 7, 30))).toEqual([]);
  expect(plan(at('2026-03-14', 12), { notificationsOn: false })).toEqual([]);

  const other = { ...eid, announced: { occasion: 'fitr', year: 1446, day: null } };
  const ofLastYear = inChicago({ masjid: masjidOf({ eidPrayer: 510, eid: other }) });
  expect(plan(at('2026-03-14', 12), { settings: ofLastYear })).toEqual([]);
});

test('nothing outside of Ramadan or without notifications', () => {
  for (const more of [{ now: at('2026-05-01', 12) }, { now: at('2026-03-08', 12), notificationsOn: false }]) {
    const quiet = { ...input, ...more };
    expect([planAfterIftarNotices(quiet), planLastTenNotices(quiet), planIftarCountdown(quiet)]).toEqual([
      [],
      [],
      [],
    ]);
  }
});
