import { expect, test } from 'vitest';
import { defaultSettings, type Settings } from '@/core/document/document';
import { masjidOf } from '@/core/document/masjid';
import { fridayOf } from '@/core/document/masjid-times';
import { toCalcSettings } from '@/core/document/updaters';
import { computePrayerContext } from '@/core/prayer/context';
import { movePhoneTo } from '@/core/test-setup';
import { createI18n } from '@/core/text/i18n';
import { homeJumuahCard, homeMasjidView } from './masjid';

movePhoneTo('Europe/London');
const i18n = createI18n('en-GB', undefined, { clock: '24' });
const location = { label: 'London', lat: 51.5, lng: -0.12, zone: 'Europe/London' };
const settings = (masjid: object = {}, friday: object = {}, more: Partial<Settings> = {}): Settings => ({
  ...defaultSettings(),
  location,
  masjid: masjidOf(masjid),
  friday: fridayOf(friday),
  ...more,
});
const noon = new Date('2026-01-14T12:00:00Z');
const home = (of: Settings) => homeMasjidView(computePrayerContext(noon, toCalcSettings(of)), of, i18n);

const source = {
  url: 'https://noor.example',
  vendor: '',
  name: 'Masjid An-Noor',
  fetchedAt: '2026-01-10T10:00:00Z',
};
const iqamah = { asr: { mode: 'after', minutes: 10 } };
const inLeeds = { id: 'm1', name: 'Leeds Masjid', lat: 53.8, lng: -1.55, website: null };

test.each([
  ['no masjid', settings(), '', 'Choose your masjid'],
  ['a name alone', settings({}, { masjid: 'An-Noor' }), 'An-Noor', 'No iqamah times known for An-Noor'],
  ['a source alone', settings({ source }), 'Masjid An-Noor', 'No iqamah times known for Masjid An-Noor'],
  ['a place alone', settings({ place: inLeeds }), 'Your masjid', 'No iqamah times known for your masjid'],
  ['iqamah times alone', settings({ iqamah }), 'Your masjid', undefined],
  [
    'a masjid out of reach',
    settings({ iqamah, place: inLeeds }, {}, { followLocation: true }),
    '',
    undefined,
  ],
])('with %s the home knows what to call it and what to ask for', (_case, of, name, prompt) => {
  const view = home(of);
  expect([view.name, view.has, view.prompt?.title]).toEqual([name, name !== '', prompt]);
});

const sessions = [{ khutbah: 780, prayer: 800, label: '' }];
const atLeeds = (until: string) => ({
  masjidToday: { ...inLeeds, until, masjid: null, friday: { masjid: 'Leeds Masjid', sessions } },
});
test.each([
  ['2026-01-15', settings({}, { masjid: 'An-Noor', sessions }), 'Jumu’ah tomorrow', '13:00 · An-Noor'],
  ['2026-01-16', settings({}, { masjid: 'An-Noor' }), 'Jumu’ah today', 'Jumu’ah time not known · An-Noor'],
  ['2026-01-16', settings({}, {}, atLeeds('2026-01-16')), 'Jumu’ah today', '13:00 · Leeds Masjid'],
  ['2026-01-17', settings({}, {}, atLeeds('2026-01-17')), 'Jumu’ah in 6 days', '4 Sha’ban · Fri 23 Jan'],
])('on %s the card tells of the coming Friday', (date, of, title, detail) => {
  const known = detail.startsWith('13:00');
  expect(homeJumuahCard(new Date(`${date}T18:00:00Z`), of, i18n)).toEqual({ title, detail, known });
});
