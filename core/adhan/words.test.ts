import { expect, test } from 'vitest';
import { defaultSettings, type Settings } from '@/core/document/document';
import { ADHAN_STYLE_RECORDINGS } from '@/core/other-devices/adhan/style-recordings';
import { createI18n } from '@/core/text/i18n';
import { ADHAN_RECORDINGS } from './recordings';
import { adhanWordsView, duaView } from './words';

const i18n = createI18n();
const { standard, fajr } = ADHAN_RECORDINGS;

function settingsWith(words: Settings['adhan']['words'], transliteration = true) {
  const settings = defaultSettings();
  return { ...settings, adhan: { ...settings.adhan, words, transliteration } };
}

test('the phrase that is called, with its turn and its answer', () => {
  const settings = settingsWith('translation');
  expect(adhanWordsView(standard, 150_000, settings, i18n)).toMatchObject({
    phrase: 'hayyaSalah',
    meaning: 'Come to prayer',
    index: 7,
    count: 12,
    repeat: '2 of 2',
    response: { label: 'RESPONSE', meaning: 'There is no might and no power except with Allah' },
  });
  expect(adhanWordsView(standard, 0, settings, i18n)).toMatchObject({ repeat: '1 of 2', response: null });
  expect(adhanWordsView(standard, 215_000, settings, i18n)).toMatchObject({ phrase: 'takbir', repeat: '' });
  expect(adhanWordsView(fajr, 230_000, settings, i18n)).toMatchObject({ phrase: 'tathwib', count: 14 });
});

test('only the words that are wanted', () => {
  const inArabic = adhanWordsView(standard, 150_000, settingsWith('arabic'), i18n);
  expect(inArabic).toMatchObject({ meaning: '', translit: 'Ḥayya ʿala-ṣ-ṣalāh', response: { meaning: '' } });
  expect(adhanWordsView(standard, 0, settingsWith('translation', false), i18n)?.translit).toBe('');
  expect(adhanWordsView(standard, 0, settingsWith('translation'), createI18n('ar'))?.meaning).toBe('');
  expect(adhanWordsView(standard, 0, settingsWith('off'), i18n)).toBeNull();
  const late = ADHAN_STYLE_RECORDINGS.egyptian.standard ?? standard;
  expect(adhanWordsView(late, 500, settingsWith('translation'), i18n)).toBeNull();
});

test('the dua follows its recording line by line', () => {
  const view = duaView(9000, settingsWith('off'), i18n);
  expect(view.active).toBe(1);
  expect(view.lines.map(({ meaning }) => meaning)).toEqual([
    'O Allah, Lord of this perfect call',
    'and of the prayer about to be established,',
    'grant Muhammad al-Wasilah and al-Fadilah,',
    'and raise him to the praised station You have promised him.',
  ]);
  expect(duaView(null, settingsWith('off'), i18n)).toMatchObject({ active: -1, credit: '' });
});
