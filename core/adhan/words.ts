import type { Settings } from '@/core/document/document';
import type { TextKey } from '@/core/text/en';
import type { I18n } from '@/core/text/i18n';
import {
  ADHAN_PHRASES,
  ADHAN_RESPONSE,
  type AdhanPhrase,
  type AdhanRecording,
  cueAt,
  DUA_LINES,
  DUA_RECORDING,
  SALAWAT_LINES,
} from './recordings';

/** An Arabic line with its transliteration and its meaning, or "" for what the user doesn't want. */
export type AdhanLine = { arabic: string; translit: string; meaning: string };

export type AdhanWordsView = AdhanLine & {
  phrase: AdhanPhrase;
  /** The phrase's place among the `count` of the recording. */
  index: number;
  count: number;
  /** Which one of a repeated phrase this is, or "". */
  repeat: string;
  /** What the listener says after it. */
  response: (AdhanLine & { label: string }) | null;
};

export type DuaView = {
  title: string;
  salawatLabel: string;
  salawat: AdhanLine[];
  lines: AdhanLine[];
  /** The line that is being recited, or -1. */
  active: number;
  source: string;
  credit: string;
};

const ANSWERED: readonly AdhanPhrase[] = ['hayyaSalah', 'hayyaFalah'];

/** The phrase that is being called. Null before the first one, and if the user doesn't want the words. */
export function adhanWordsView(
  { cues }: AdhanRecording,
  positionMs: number,
  { adhan }: Settings,
  i18n: I18n,
): AdhanWordsView | null {
  const index = adhan.words === 'off' ? -1 : cueAt(cues, positionMs);
  if (index < 0) return null;
  const { t, number } = i18n;
  const { phrase } = cues[index];
  const line = (arabic: string, meaning: TextKey, translit: TextKey): AdhanLine => ({
    arabic,
    translit: adhan.transliteration ? t(translit) : '',
    meaning: adhan.words === 'translation' && needsMeaning(i18n) ? t(meaning) : '',
  });
  const turn = cues[index - 1]?.phrase === phrase ? 2 : cues[index + 1]?.phrase === phrase ? 1 : 0;
  return {
    ...line(ADHAN_PHRASES[phrase], `adhan.phrase.${phrase}`, `adhan.phrase.${phrase}.translit`),
    phrase,
    index,
    count: cues.length,
    repeat: turn ? t('adhan.repeat', { n: number(turn), of: number(2) }) : '',
    response: ANSWERED.includes(phrase)
      ? {
          ...line(ADHAN_RESPONSE, 'adhan.response.meaning', 'adhan.response.translit'),
          label: t('adhan.response'),
        }
      : null,
  };
}

/** The dua after the adhan. `positionMs` is null if no recording of it plays. */
export function duaView(positionMs: number | null, { adhan }: Settings, i18n: I18n): DuaView {
  const { t } = i18n;
  const line = (arabic: string, key: 'dua.salawat.1' | `dua.line.${1 | 2 | 3 | 4}`): AdhanLine => ({
    arabic,
    translit: adhan.transliteration ? t(`${key}.translit`) : '',
    meaning: needsMeaning(i18n) ? t(key) : '',
  });
  const { lines, credit } = DUA_RECORDING;
  return {
    title: t('dua.title'),
    salawatLabel: t('dua.salawat'),
    salawat: SALAWAT_LINES.map((arabic) => line(arabic, 'dua.salawat.1')),
    lines: DUA_LINES.map((arabic, at) => line(arabic, `dua.line.${(at + 1) as 1 | 2 | 3 | 4}`)),
    active: positionMs === null ? -1 : cueAt(lines, positionMs),
    source: t('dua.source'),
    credit: positionMs !== null && credit ? t('dua.recited', { credit }) : '',
  };
}

const needsMeaning = ({ locale }: I18n) => locale.split('-')[0] !== 'ar';
