import { expect, test } from 'vitest';
import { defaultSettings } from '@/core/document/document';
import { prayersAt } from '@/core/document/updaters';
import { placeDateAt } from '@/core/prayer/civil-date';
import { playlistForNow } from './for-now';

const ZONE = 'Asia/Karachi';
const settings = {
  ...defaultSettings(),
  location: { label: 'Lahore', lat: 31.5204, lng: 74.3587, zone: ZONE },
};
const MINUTE = 60_000;

const forNow = (at: Date) => playlistForNow(prayersAt(at, settings), at, placeDateAt(at, ZONE));

test('through a week, prayers, Friday and the night each have their list', () => {
  const seen = new Map<string, number>();
  for (let at = Date.parse('2025-01-01T00:00Z'); at < Date.parse('2025-01-08T00:00Z'); at += MINUTE) {
    const moment = new Date(at);
    const { id, why } = forNow(moment);
    const { previous, today } = prayersAt(moment, settings);
    const since = at - Number(previous.start);
    if ((why.kind === 'began') !== since <= 45 * MINUTE)
      throw new Error(`${moment.toISOString()} ${why.kind}`);
    // The evening of Thursday, 2 January, and Friday until sunset.
    const day = placeDateAt(moment, ZONE);
    const friday =
      day === '2025-01-02' ? moment >= today.maghrib : day === '2025-01-03' && moment < today.maghrib;
    if (why.kind !== 'began' && (id === 'friday') !== friday)
      throw new Error(`${moment.toISOString()} ${id}`);
    seen.set(why.kind, (seen.get(why.kind) ?? 0) + 1);
  }
  expect([...seen.keys()].sort()).toEqual(['after', 'began', 'friday', 'tonight']);
});

test('a prayer is counted from its first minute, and without times there is the night', () => {
  const { maghrib } = prayersAt(new Date('2025-01-02T12:00Z'), settings).today;
  const after = (ms: number) => forNow(new Date(Number(maghrib) + ms));
  expect(after(0).why).toEqual({ kind: 'began', prayer: 'maghrib', minutes: 1 });
  expect(after(90_000).why).toMatchObject({ minutes: 2 });
  expect(after(45 * MINUTE).why).toMatchObject({ kind: 'began', minutes: 45 });
  expect(after(45 * MINUTE + 1).why).toEqual({ kind: 'friday' });
  expect(playlistForNow(null, new Date(), '2025-01-03').id).toBe('sleep');
});
