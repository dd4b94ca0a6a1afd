import { fullSettings } from '../core/document/sample';
import { bundledText } from '../core/quran/bundled-text';
import { pageView } from '../core/quran/page-view';
import { searchJumps, searchSurahRows } from '../core/quran-tab/jumps';
import { surahTabRows } from '../core/quran-tab/surah-rows';
import { readingLayers, readingView } from '../core/reader/verse-view';
import { createI18n } from '../core/text/i18n';
import { figure, quickest } from './figure';

const i18n = createI18n();
const rows = surahTabRows(i18n);

/** Types a query into the Quran tab's search, and returns the time of the slowest key. */
function slowestKey(query: string): number {
  const typed = Array.from(query, (_, at) => query.slice(0, at + 1));
  const search = (text: string) => () => {
    searchJumps(text, i18n);
    searchSurahRows(rows, text);
  };
  return Math.max(...typed.map((text) => quickest(search(text), 20)));
}

for (const query of ['2:255', 'juz 15', 'baqara', 'yaseen', 'الفاتحة', 'al-kahaf 10', 'xyzzyxyzzy'])
  figure(`"${query}", a key`, slowestKey(query), 'ms', 5);

const text = bundledText('ar', 'ar-madinah', 'ar-tajweed');
const settings = { quran: { tajweed: true } };
figure(
  'a page of the mushaf',
  quickest(() => pageView(text, 3, settings, i18n)),
  'ms',
  5,
);

const all = fullSettings();
const read = bundledText(...readingLayers(all));
figure(
  'the longest surah, verse by verse',
  quickest(() => readingView(read, 2, all, i18n)),
  'ms',
  15,
);
