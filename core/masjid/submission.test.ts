import { expect, test } from 'vitest';
import type { Settings } from '@/core/document/document';
import type { CivilDate } from '@/core/prayer/civil-date';
import { applyMasjidRecord } from './apply';
import { after, inLondon, recordOf } from './sample';
import { type MasjidAddDraft, withAddedMasjid } from './saved';
import { type MasjidSubmission, parseMasjidSubmission, submissionFor } from './submission';

const now = new Date('2026-03-03T09:00:00Z');
const ids = { id: '0123456789ab', device: '0123456789abcdef'.repeat(2) };
const today: CivilDate = '2026-03-03';
const add = (draft: Partial<MasjidAddDraft> = {}) =>
  withAddedMasjid(
    inLondon(),
    {
      name: 'Corner musalla',
      place: { lat: 51.5123456, lng: -0.1 },
      address: '',
      shared: true,
      link: null,
      iqamah: { isha: after(10) },
      jumuah: [],
      facilities: 'sw',
      phone: '',
      relation: 'pray',
      email: '',
      ...draft,
    },
    now,
  );
const sent = (settings: Settings, shareTypedTimes = true) =>
  submissionFor(settings, ids, { shareTypedTimes }, false, today);

test('what the phone sends is what the service reads', () => {
  const body = sent(add()) as MasjidSubmission;
  expect(body).toMatchObject({ near: 'London', times: { typedOn: today, iqamah: { isha: after(10) } } });
  expect(parseMasjidSubmission(JSON.parse(JSON.stringify(body)))).toEqual({ ...body, lat: 51.51235 });
});

test('private masjids and those without a place stay on the phone, and so do times read from a site', () => {
  expect(sent(add({ shared: false }))).toBeNull();
  expect(sent(add({ place: null }))).toBeNull();
  expect(sent(add(), false)?.times).toBeNull();
  expect(sent(add({ iqamah: {} }))?.times).toBeNull();
  const read = applyMasjidRecord(add(), 'https://corner.example', recordOf({ iqamah: { isha: after(10) } }));
  expect(sent(read)?.times).toBeNull();
});

test.each<[string, object, object | null]>([
  ['another version', { v: 2 }, null],
  ['no such id', { id: '0123456789AB' }, null],
  ['a name of blanks', { name: ' \n ' }, null],
  ['a point off the map, and no address', { lat: 91 }, null],
  [
    'a point off the map',
    { lat: 91, address: 'x'.repeat(200) },
    { lat: null, lng: null, address: 'x'.repeat(160) },
  ],
  ['letters that mean nothing', { facilities: 'sszx' }, { facilities: 's' }],
  ['lines in a name', { name: 'A\u0000\n  B' }, { name: 'A B' }],
  ['half an email', { email: 'a@b' }, { email: '' }],
  ['a photo that is no yes', { photo: 1 }, { photo: false }],
  [
    'times of a strange day',
    { times: { typedOn: '2026-3-3', iqamah: { isha: after(10) } } },
    { times: null },
  ],
  ['times that are none', { times: { typedOn: today, iqamah: { isha: 'late' } } }, { times: null }],
])('the service is sent %s', (_, fields, read) => {
  const parsed = parseMasjidSubmission({ ...sent(add()), ...fields });
  if (read) expect(parsed).toMatchObject(read);
  else expect(parsed).toBeNull();
});
