import { expect, test } from 'vitest';
import { noMasjid } from '@/core/document/masjid';
import { createFriday } from '@/core/document/masjid-times';
import { createI18n } from '@/core/text/i18n';
import { applyMasjidRecord, withMasjidFailure } from './apply';
import { directoryChoice, withDirectoryToday } from './follow';
import { setIqamahRule } from './marks';
import { after, inLondon, listed, recordOf } from './sample';
import { withDirectoryDefault } from './saved';
import { masjidSourceView, readFailedText } from './source-line';

const read = new Date('2026-03-03T09:00:00Z');
const later = (days: number) => new Date(read.getTime() + days * 24 * 60 * 60 * 1000);
const i18n = createI18n();
const iqamah = { fajr: after(20), isha: after(10) };
const url = 'https://noor.example';
const feed = applyMasjidRecord(inLondon(), url, recordOf({ vendor: 'ics', confidence: 'feed', iqamah }));
const page = applyMasjidRecord(inLondon(), url, recordOf({ iqamah, validUntil: { fajr: '2026-03-31' } }));
const ofDirectory = withDirectoryDefault(
  inLondon(),
  directoryChoice(listed('huda', { jumuah: [780] })),
  read,
);
const added = { at: '2026-02-01T09:00:00.000Z', shared: false, submission: null };

test.each([
  ['no masjid', inLondon(), 0, undefined, undefined],
  ['a feed', feed, 0, 'From the masjid’s feed (calendar feed) · Mar 3', 'plain'],
  [
    'a part that the user typed',
    setIqamahRule(feed, 'fajr', after(5), later(1)),
    1,
    'From the masjid’s feed (calendar feed) · Mar 3 · Fajr set by you · Mar 4',
    'plain',
  ],
  [
    'a failure while the times are young',
    withMasjidFailure(page, 'unreachable', later(2)),
    2,
    'Read from the masjid’s page · Mar 3',
    'plain',
  ],
  [
    'a failure when they have grown old',
    withMasjidFailure(page, 'unreachable', later(3)),
    3,
    'Read from the masjid’s page · Mar 3 · Not refreshed since Mar 3: the masjid’s page did not answer',
    'amber',
  ],
  [
    'a page that lists its times no more',
    withMasjidFailure(page, 'nothing-found', later(1)),
    1,
    'Read from the masjid’s page · Mar 3 · Last known times',
    'amber',
  ],
  [
    'the end of what the page vouches for',
    page,
    40,
    'Read from the masjid’s page · Mar 3 · Last known for Fajr',
    'amber',
  ],
  [
    'a private place',
    { ...page, masjid: { ...page.masjid, added } },
    9,
    'Read from the masjid’s page · Mar 3 · Not refreshed: a private place stays on this phone',
    'amber',
  ],
  [
    'a typed masjid',
    inLondon({ friday: createFriday('Ours', [{ khutbah: 780, prayer: null, label: '' }]) }),
    0,
    'Typed by you',
    'plain',
  ],
  ['a masjid whose Friday prayer the directory tells', ofDirectory, 0, undefined, undefined],
  [
    'the same with a time that the user typed',
    setIqamahRule(ofDirectory, 'isha', after(5), later(1)),
    1,
    'Typed by you · Mar 4',
    'plain',
  ],
  [
    'a masjid added with its times',
    inLondon({ masjid: { ...noMasjid(), iqamah: { ...noMasjid().iqamah, isha: after(5) }, added } }),
    0,
    'Typed by you · Feb 1',
    'plain',
  ],
  [
    'one of today that was not read yet',
    withDirectoryToday(feed, listed('huda'), read),
    0,
    undefined,
    undefined,
  ],
] as const)('the line for %s', (_, settings, days, text, tone) => {
  const view = masjidSourceView(settings, later(days), i18n);
  expect([view?.text, view?.tone]).toEqual([text, tone]);
});

test('an unknown reason means an unreadable page', () => {
  expect(readFailedText('teapot', i18n)).toBe('Its page could not be read.');
});
