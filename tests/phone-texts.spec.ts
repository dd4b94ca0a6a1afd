import { HIFZ_KEY, SETTINGS_KEY } from '@/core/document/split-store';
import { SCREENS } from '@/core/settings/screens';
import { parsePairingUri } from '@/core/tv/pairing';
import { expect, LONDONER } from './kit';
import { test } from './phone/test';
import { LEARNED, LIVED_IN, RAMADAN, ROUTES, samples } from './screens';

/** What opens on a screen. */
const OPENED = [
  ' > home.rail',
  ' > home.deck.handle',
  'quran > Read > Juz > 21–30',
  'quran > Page',
  'quran > Saved',
  'quran > Your readings',
  'quran > quran.tab.listen',
  'quran > quran.tab.listen > listen.new',
  'surah/112 > reader.title',
  'surah/112 > More',
  'surah/112 > More > Share',
  'surah/18?mode=page',
  'downloads', // once more: now it has a page to remove
];

for (const { look, size, textSize } of [
  { look: 'on a small phone with larger texts', size: [360, 640], textSize: 1.3 },
  { look: 'on a usual phone', size: [390, 844], textSize: 1 },
] as const)
  test.describe(look, () => {
    const settings = { ...LONDONER, ...LIVED_IN };
    const stored = { [SETTINGS_KEY]: settings, [HIFZ_KEY]: LEARNED, 'velmo.hint.deck': '1' };
    test.use({ size, textSize, stored, at: RAMADAN });

    test('every screen shows its texts whole', async ({ phone, server }) => {
      await phone.see('Maghrib');
      const page = await (await fetch(`${server.address}/tv`)).text();
      const [, link = ''] = /href="\/(pair[^"]*)"/.exec(page) ?? [];
      await phone.show(`${link} > pair.confirm.yes`);
      const { tv = '' } = parsePairingUri(`velmo://${link}`, new Date()) ?? {};
      const found: Record<string, string[]> = {};
      for (const screen of [
        ...ROUTES.filter((route) => route !== 'log').map((route) => samples(tv)[route] ?? route),
        ...Object.keys(SCREENS).map((section) => `settings/${section}`),
        ...OPENED,
      ]) {
        await phone.show(screen);
        const faults = phone.faults();
        if (faults.length > 0) found[screen] = faults;
      }
      expect(found).toEqual({});
    });

    test.describe('on its first day', () => {
      test.use({ stored: {}, allowed: [] });

      test('the first run shows its texts whole', async ({ phone }) => {
        for (const step of ['firstRun.begin', 'London, England · GB', 'firstRun.notNow', 'firstRun.done']) {
          await phone.wait(step, () => phone.placeOf(step));
          expect(phone.faults(), step).toEqual([]);
          await phone.press(step);
        }
      });
    });
  });
