import { afterEach, expect, test } from 'vitest';
import { quranLayers, resetContentList, setContentCatalog } from '@/core/content/list';
import { defaultSettings, type QuranSettings, withQuran } from './document';
import {
  defaultLayer,
  meaningTranslation,
  scriptLayer,
  translationInUse,
  transliterationInUse,
  withTranslationToggled,
  withTransliterationToggled,
} from './layers';

const chosen = (quran: Partial<QuranSettings>) => withQuran(defaultSettings(), quran);
const withdraw = (...layers: string[]) =>
  setContentCatalog(
    { packs: [], layers: [], gone: { packs: [], layers } },
    { platform: 'phone', app: 0, needs: [] },
  );

afterEach(resetContentList);

test('another text stands in for one that is missing, and none for one that is off', () => {
  const settings = chosen({ translation: 'fr', transliteration: 'fr-translit', lastTranslation: 'ur' });
  expect([translationInUse(settings), transliterationInUse(settings)]).toEqual(['en', 'en-translit']);
  expect(translationInUse(chosen({ translation: 'off' }))).toBe('off');
  expect(meaningTranslation(chosen({ translation: 'off', lastTranslation: 'ur' }))).toBe('ur');

  withdraw('en', 'en-translit');
  expect([translationInUse(settings), transliterationInUse(settings)]).toEqual(['off', 'off']);
  expect(meaningTranslation(chosen({ translation: 'off', lastTranslation: 'en' }))).toBe('ur');
  expect([defaultLayer('translation'), defaultLayer('transliteration')]).toEqual(['ur', '']);
});

test.each<[string, Partial<QuranSettings>, Partial<QuranSettings>]>([
  [
    'off, with the stored choice to come back',
    { translation: 'fr' },
    { translation: 'off', lastTranslation: 'fr' },
  ],
  [
    'on, as it was',
    { translation: 'off', lastTranslation: 'ur' },
    { translation: 'ur', lastTranslation: 'ur' },
  ],
  [
    'on, though its text is still to come',
    { translation: 'off', lastTranslation: 'fr' },
    { translation: 'fr' },
  ],
  [
    'on, but never with a text of another kind',
    { translation: 'off', lastTranslation: 'ar' },
    { translation: 'en' },
  ],
])('the translation goes %s', (_, before, after) => {
  expect(withTranslationToggled(chosen(before)).quran).toMatchObject(after);
});

test('the transliteration comes back as the one that was preferred', () => {
  expect(withTransliterationToggled(chosen({})).quran.transliteration).toBe('off');
  const off = chosen({ transliteration: 'off' });
  const shown = (preferred?: string) => withTransliterationToggled(off, preferred).quran.transliteration;
  expect([shown(), shown('fr-translit'), shown('ur')]).toEqual(['en-translit', 'fr-translit', 'en-translit']);
});

test('a switch that has nothing to switch on leaves the document as it is', () => {
  withdraw(...quranLayers().map(({ id }) => id));
  const off = chosen({ translation: 'off', transliteration: 'off' });
  expect(withTranslationToggled(off)).toBe(off);
  expect(withTransliterationToggled(off, 'fr-translit')).toBe(off);
});

test('a script needs a font', () => {
  expect(scriptLayer(chosen({ script: 'ar' }))?.id).toBe('ar-madinah');
});
