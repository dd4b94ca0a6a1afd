import type { HifzSettings } from '@/core/document/document';
import { ayahsOf } from '@/core/player/range';
import { surahName } from '@/core/player/texts';
import { dayNumberOf } from '@/core/prayer/civil-date';
import { juzOf, juzPortions, type Portion, pageOf, pagePortions, portionAyahs } from '@/core/quran/units';
import type { I18n } from '@/core/text/i18n';
import type { HifzState } from './document';
import { type HifzParams, portionParams, portionText, unitParams } from './route';

// What to recite from memory: ayahs of a surah, a juz or a page. Each way keeps its own choice.

export const PORTION_WAYS = ['surah', 'juz', 'page'] as const;
type PortionWay = (typeof PORTION_WAYS)[number];

export type PortionChoice = {
  way: PortionWay;
  /** Null while nothing is chosen. */
  surah: Portion | null;
  juz: number | null;
  page: number | null;
};

/** Starts with what the user recited last. */
export const openingChoice = (last: HifzSettings['last']): PortionChoice => ({
  way: 'surah',
  surah: last && { surah: last.surah, from: last.from, to: last.to },
  juz: last && juzOf(last.surah, last.from),
  page: last && pageOf(last.surah, last.from),
});

/** A surah from an ayah to its end. */
export const restOfSurah = (surah: number, ayah = 1): Portion => {
  const to = ayahsOf(surah);
  return { surah, from: ayah >= 1 && ayah <= to ? ayah : 1, to };
};

export function chosenPortions({ way, surah, juz, page }: PortionChoice): Portion[] {
  if (way === 'surah') return surah ? [surah] : [];
  if (way === 'juz') return juz ? juzPortions(juz) : [];
  return page ? pagePortions(page) : [];
}

/** The route parameters of the recitation, or null while nothing is chosen. */
export function reciteParams(choice: PortionChoice): HifzParams | null {
  const portions = chosenPortions(choice);
  const { way } = choice;
  if (portions.length === 0) return null;
  return way === 'surah'
    ? portionParams(portions[0])
    : unitParams({ portions, unit: `${way}:${choice[way]}` }, 0);
}

const ROWS_SHOWN = 6;

/** Says how long the chosen juz or page is, and lists its surahs. */
export function unitSummary(choice: PortionChoice, i18n: I18n) {
  const { t, number, count } = i18n;
  const portions = chosenPortions(choice);
  const first = portions[0];
  const last = portions.at(-1);
  if (!first || !last) return null;
  const ayahs = count('ayah', portionAyahs(portions));
  const size =
    portions.length > 1 ? t('hifz.unit.parts', { ayahs, surahs: count('surah', portions.length) }) : ayahs;
  const place =
    choice.way === 'juz'
      ? t('hifz.pages', {
          from: number(pageOf(first.surah, first.from)),
          to: number(pageOf(last.surah, last.to)),
        })
      : t('hifz.juz', { n: number(juzOf(first.surah, first.from)) });
  const more = portions.length - ROWS_SHOWN;
  return {
    line: `${size} · ${place}`,
    rows: portions.slice(0, ROWS_SHOWN).map((portion) => portionText(portion, i18n)),
    more: more > 0 ? t('hifz.unit.more', { n: number(more) }) : null,
  };
}

export const surahLine = (surah: number, { number }: I18n) => `${number(surah)} · ${surahName(surah)}`;

const FORTNIGHT = 14;

/** Whether a recitation was checked on each of the last days, today last. */
export function recitedDays(sessions: HifzState['sessions'], today: number, days = FORTNIGHT): boolean[] {
  const recited = new Set(sessions.map(({ report }) => dayNumberOf(new Date(report.at))));
  return Array.from({ length: days }, (_, at) => recited.has(today - days + 1 + at));
}
