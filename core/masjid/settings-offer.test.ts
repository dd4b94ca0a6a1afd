import { expect, test } from 'vitest';
import type { Settings } from '@/core/document/document';
import { noMasjid } from '@/core/document/masjid';
import { toCalcSettings } from '@/core/document/updaters';
import { addDays, zoneMinutesAt } from '@/core/prayer/civil-date';
import { dayEvents } from '@/core/prayer/day';
import { FARD, type Method, type School } from '@/core/prayer/terms';
import { createI18n } from '@/core/text/i18n';
import { inLondon } from './sample';
import { masjidSettingsOffer, masjidSettingsOfferText, withSettingsOffer } from './settings-offer';

const i18n = createI18n('en-GB', undefined, { clock: '24' });
const now = new Date('2026-03-03T09:00:00Z');
const zone = 'Europe/London';

/** Someone whose masjid lists its adhan as another method and school have it. */
function beside(method: Method, school: School, days = 7): Settings {
  const settings = inLondon({ method: 'isna', school: 'shafii' });
  const dates = Array.from({ length: days }, (_, n) => addDays('2026-03-03', n));
  const listedBy = { ...toCalcSettings(settings), method, school };
  const times = Object.fromEntries(
    FARD.map((prayer) => [
      prayer,
      dates.map((date) => Math.round(zoneMinutesAt(dayEvents(date, listedBy)[prayer], zone))),
    ]),
  );
  return { ...settings, masjid: { ...noMasjid(), listedAdhan: { from: dates[0], times } } };
}

test.each<[Method, School, string]>([
  ['karachi', 'hanafi', 'Its times are closest to the Karachi method, with Hanafi Asr'],
  ['mwl', 'shafii', 'Its Fajr and Isha are closest to the Muslim World League method'],
  ['isna', 'hanafi', 'Its Asr is closest to Hanafi Asr'],
])('a masjid that prays by %s and %s', (method, school, text) => {
  const settings = beside(method, school);
  const offer = masjidSettingsOffer(settings, now) ?? expect.fail('no offer');
  expect(masjidSettingsOfferText(offer, i18n)).toBe(text);
  const taken = withSettingsOffer(settings, offer);
  expect(taken).toMatchObject({ method, school });
  expect(masjidSettingsOffer(taken, now)).toBeNull();
});

test('nothing is offered if the masjid lists two days only, or none', () => {
  expect(masjidSettingsOffer(beside('isna', 'hanafi', 2), now)).toBeNull();
  expect(masjidSettingsOffer(inLondon(), now)).toBeNull();
});
