import type { TasmiAyah, TasmiReport, TasmiWord, WordPlace } from '@/core/hifz/report';
import { portionText } from '@/core/hifz/route';
import { surahName } from '@/core/player/texts';
import { mushafAyah } from '@/core/quran/script-verse';
import type { QuranText } from '@/core/quran/text';
import type { TextKey } from '@/core/text/en';
import type { I18n } from '@/core/text/i18n';
import { shownWords } from './free-view';
import { letters, wordAfter } from './heard-words';

// The report of a recitation from memory, ready to be drawn.

type Run = readonly [first: number, last: number];

type ReportView = {
  meta: string;
  counts: { mark: TasmiAyah['mark']; label: string; n: string }[];
  line: string;
  words: { ayah: number; text: string; kind: TasmiWord['kind']; reason: string }[];
  drill: { ayahs: number[]; label: string } | null;
  twin: { title: string; home: TwinVerse; away: TwinVerse; note: string } | null;
  ayahs: AyahLine[];
};

/** The words that both verses share, and those at which they part. */
export type TwinVerse = { label: string; tokens: readonly string[]; shared: Run | null };

type AyahLine = {
  ayah: number;
  mark: TasmiAyah['mark'];
  title: string;
  /** Empty for an ayah that went well or wasn't reached: its mark says all. */
  what: string;
  tokens: readonly string[];
  /** The word where it went wrong. */
  at: number;
};

const MINUTES_AN_AYAH = 1.3;
/** Words after the shared ones at which two verses part. */
export const PARTING_WORDS = 3;

export function reportView(
  report: TasmiReport,
  text: QuranText,
  stallSeconds: number,
  i18n: I18n,
): ReportView {
  const { range, ayahs, seconds, at } = report;
  const { t, number, time } = i18n;
  const name = (ayah: number) => t('hifz.ayahN', { n: number(ayah) });
  // In the last ayah, the reciter may just have stopped.
  const isStopped = ({ ayah, events }: TasmiAyah) =>
    ayah === report.reached && ayah > range.from && events.length === 0;
  const isPassedOver = (line: TasmiAyah) =>
    line.mark === 'unheard' && line.ayah <= report.reached && !isStopped(line);
  const look = ayahs.filter((line) => needsLook(line) || isPassedOver(line)).map(({ ayah }) => number(ayah));
  const marks = (['clean', 'prompted', 'corrected', 'unheard'] as const).filter(
    (mark) => mark !== 'unheard' || report.unheard > 0,
  );
  const words = (report.words ?? []).filter(({ ayah }) => ayah >= range.from && ayah <= range.to);
  const drilled = [...new Set(words.map(({ ayah }) => ayah))].sort((a, b) => a - b);
  const minutes = (value: number) => number(Math.max(1, Math.round(value)));

  const drawn = (surah: number, ayah: number) => {
    const plain = shownWords(text, surah, ayah);
    return { plain, tokens: mushafAyah(text, surah, ayah, plain).tokens };
  };
  const wordAt = (ayah: number, word: number) => {
    const { plain, tokens } = drawn(range.surah, ayah);
    return { plain, tokens, place: wordAfter(plain, word) };
  };

  return {
    meta: t('hifz.report.meta', { when: time(new Date(at)), minutes: minutes(seconds / 60) }),
    counts: marks.map((mark) => ({ mark, label: t(`hifz.${mark}`), n: number(report[mark]) })),
    line: lineOf(report, look, i18n),
    words: words.map(({ ayah, word, kind }) => {
      const { plain, tokens, place } = wordAt(ayah, word);
      const reason = t(`hifz.words.${kind}`);
      return { ayah, text: tokens[place] || plain[place] || '', kind, reason };
    }),
    drill:
      drilled.length > 0
        ? {
            ayahs: drilled,
            label: t('hifz.words.drill', {
              n: number(drilled.length),
              minutes: t('hifz.today.minutes', { n: minutes(drilled.length * MINUTES_AN_AYAH) }),
            }),
          }
        : null,
    twin: report.twin && twinOf(report.twin, drawn, i18n),
    ayahs: ayahs.map((line) => {
      const { ayah, mark } = line;
      if (!needsLook(line)) return { ayah, mark, title: name(ayah), what: '', tokens: [], at: -1 };
      const event = tellingEvent(line);
      const { tokens, place } = wordAt(ayah, event?.word ?? 0);
      const what = whatHappened(line, stallSeconds, i18n);
      return { ayah, mark, title: name(ayah), what, tokens, at: event ? place : -1 };
    }),
  };
}

/** The report as a message; `misses` are the seconds at which the reciter marked one. */
export function summaryText(report: TasmiReport, i18n: I18n, misses: readonly number[] = []): string {
  const { t, number, date } = i18n;
  const { clean, prompted, corrected, unheard } = report;
  const counts = { clean, prompted, corrected, unheard };
  const range = portionText(report.range, i18n);
  return [
    t('hifz.summary.title', { range, date: date(new Date(report.at)) }),
    t(
      'hifz.summary.counts',
      Object.fromEntries(Object.entries(counts).map(([mark, n]) => [mark, number(n)])),
    ),
    ...report.ayahs
      .filter(needsLook)
      .map((line) => t('hifz.summary.ayah', { n: number(line.ayah), what: whatHappened(line, null, i18n) })),
    ...(misses.length > 0
      ? [t('hifz.summary.misses', { times: misses.map((miss) => formatSeconds(miss, i18n)).join(', ') })]
      : []),
  ].join('\n');
}

/** 65.4 seconds as "1:05". */
export const formatSeconds = (seconds: number, { number }: I18n) =>
  `${number(Math.floor(seconds / 60))}:${number(Math.floor(seconds % 60), 2)}`;

/** The longest run of at least three words that stands in both, or null. */
export function sharedRun(home: readonly string[], away: readonly string[]): { home: Run; away: Run } | null {
  const [a, b] = [home.map(letters), away.map(letters)];
  let best = { length: 2, i: 0, j: 0 };
  for (let i = 0; i < a.length; i++)
    for (let j = 0; j < b.length; j++) {
      let length = 0;
      while (a[i + length] && a[i + length] === b[j + length]) length++;
      if (length > best.length) best = { length, i, j };
    }
  const { length, i, j } = best;
  return length > 2 ? { home: [i, i + length - 1], away: [j, j + length - 1] } : null;
}

const needsLook = ({ mark }: TasmiAyah) => mark === 'prompted' || mark === 'corrected';

function lineOf(report: TasmiReport, look: readonly string[], { t, number }: I18n): string {
  if (report.reached === 0) return t('hifz.report.nothing');
  if (look.length > 0)
    return t(look.length === 1 ? 'hifz.report.look.one' : 'hifz.report.look', { list: look.join(', ') });
  if (report.unheard === 0) return t('hifz.report.allClean');
  return t('hifz.report.cleanTo', { n: number(report.range.from + report.clean - 1) });
}

const tellingEvent = ({ events }: TasmiAyah) =>
  events.find(({ kind }) => kind !== 'tick' && kind !== 'hesitate') ?? events[0];

const MARK_TEXTS: Record<string, TextKey> = {
  skip: 'hifz.mark.skip',
  jump: 'hifz.mark.jump',
  lost: 'hifz.mark.lost',
  flag: 'hifz.mark.flag',
  peek: 'hifz.mark.peek',
};

function whatHappened(line: TasmiAyah, stallSeconds: number | null, { t, number }: I18n): string {
  const event = tellingEvent(line);
  const mark = event && MARK_TEXTS[event.kind];
  if (mark) return t(mark);
  if (!event) return t(`hifz.${line.mark}`);
  if (stallSeconds === null) return t('hifz.prompted');
  const [, quiet] = /^quiet for (\d+)/.exec(event.detail ?? '') ?? [];
  const n = number(quiet ? Number(quiet) : stallSeconds);
  return t('hifz.promptedAfter', { seconds: t('settings.secondsValue', { n }) });
}

type Drawn = (surah: number, ayah: number) => { plain: readonly string[]; tokens: readonly string[] };

function twinOf({ from, to }: { from: WordPlace; to: WordPlace }, drawn: Drawn, { t, number }: I18n) {
  const home = drawn(from.surah, from.ayah);
  const away = drawn(to.surah, to.ayah);
  if (home.plain.length === 0 || away.plain.length === 0) return null;
  const run = sharedRun(home.plain, away.plain);
  const named = ({ surah, ayah }: WordPlace) => ({
    surah: surahName(surah),
    ref: `${number(surah)}:${number(ayah)}`,
  });
  return {
    title: t('hifz.twin', { n: number(from.ayah) }),
    home: { label: t('hifz.twin.home', named(from)), tokens: home.tokens, shared: run?.home ?? null },
    away: { label: t('hifz.twin.away', named(to)), tokens: away.tokens, shared: run?.away ?? null },
    note: t('hifz.twin.note', { home: surahName(from.surah), away: surahName(to.surah) }),
  };
}
