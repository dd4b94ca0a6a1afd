import { expect, test } from 'vitest';
import { defaultSettings } from '@/core/document/document';
import type { EidVenue } from '@/core/document/masjid-times';
import { withEidSessions } from './eid';
import { type EidDraft, eidDraft, eidDraftMixed, eidDraftSessions, nextEidTime } from './eid-draft';

const park: EidVenue = { name: 'Park', address: 'Lake Road', lat: 51, lng: 0, outdoor: true, notes: '' };
const hall: EidVenue = { ...park, name: 'Hall', outdoor: false };
const session = (prayer: number, venue: EidVenue | null, label = '') => ({
  prayer,
  venue,
  label,
  takbirat: null,
});
const stored = [session(450, park, 'Early'), session(540, hall)];

const opened = () => {
  const settings = defaultSettings();
  return eidDraft({ ...settings, masjid: withEidSessions(settings.masjid, stored) });
};
const saved = (change: Partial<EidDraft> = {}) => eidDraftSessions({ ...opened(), ...change }, stored);

test('prayers in different places stay there until the user says where', () => {
  expect(eidDraftMixed(opened())).toBe(true);
  expect(saved()).toEqual(stored);
  const prayers = [...opened().prayers, { at: 450, venue: null }, { at: 400, venue: null }];
  expect(saved({ prayers })).toEqual([session(400, null), ...stored]);
  expect(saved({ whereEdited: true, elsewhere: false })?.map(({ venue }) => venue)).toEqual([null, null]);
});

test('a place with new notes keeps its position, another one has none yet', () => {
  const venue = { name: ' Park ', address: 'Lake Road', outdoor: null, notes: 'Bring a mat' };
  const [first, second] = saved({ whereEdited: true, elsewhere: true, venue }) ?? [];
  expect(first).toEqual(session(450, { ...park, outdoor: null, notes: 'Bring a mat' }, 'Early'));
  expect(second.venue).toMatchObject({ name: 'Park', lat: null });
  expect(
    saved({ whereEdited: true, elsewhere: true, venue: { ...venue, name: '', address: ' ' } }),
  ).toBeNull();
});

test.each([
  [[], 480],
  [[480], 570],
  [[1380, 480], 1435],
])('after %j one more prayer begins at %i', (times, next) => expect(nextEidTime(times)).toBe(next));
