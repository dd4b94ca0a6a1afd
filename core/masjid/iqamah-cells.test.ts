import { expect, test } from 'vitest';
import { noMasjid } from '@/core/document/masjid';
import { createI18n } from '@/core/text/i18n';
import { iqamahCells } from './iqamah-cells';
import { after, at, inLondon } from './sample';

const i18n = createI18n('en-GB', undefined, { clock: '24' });
const now = new Date('2026-03-03T09:00:00Z');

test('the iqamahs of any masjid, and those that come too late or too early for their prayers', () => {
  const settings = inLondon({ followLocation: true, school: 'hanafi' });
  // The masjid prays asr early, the user by the Hanafi school.
  const listedAdhan = { from: '2026-03-03', times: { asr: [907] } };
  const cells = (iqamah: object) => {
    const masjid = { ...noMasjid(), listedAdhan, iqamah: { ...noMasjid().iqamah, ...iqamah } };
    return iqamahCells(settings, { masjid, friday: settings.friday }, now, i18n);
  };
  expect(
    cells({ fajr: at(480), dhuhr: at(800), asr: after(10) })?.map(({ iqamah, outside }) => [iqamah, outside]),
  ).toEqual([
    ['08:00', true],
    ['13:20', false],
    ['15:17', true],
    ['', false],
    ['', false],
  ]);
  expect(cells({})).toBeNull();
  const masjid = { ...noMasjid(), iqamah: { ...noMasjid().iqamah, isha: after(5) } };
  const newcomer = { ...settings, setupComplete: false };
  expect(iqamahCells(newcomer, { masjid, friday: settings.friday }, now, i18n)).toBeNull();
});
