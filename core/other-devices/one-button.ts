import { REPEAT_COUNTS } from '@/core/document/terms';
import { MINUTE_MS } from '@/core/numbers';
import type { I18n } from '@/core/text/i18n';

// For a remote with one button for each setting: a press selects the next choice, and the label shows it.

type Repeat = { repeat: string; repeatCount: number };

/** Minutes; 0 is off, and -1 the end of the surah. */
export const SLEEP_CHOICES = [0, 15, 30, 60, -1] as const;

export const REPEAT_CHOICES: readonly Repeat[] = [
  { repeat: 'off', repeatCount: 3 },
  ...REPEAT_COUNTS.map((repeatCount) => ({ repeat: 'ayah', repeatCount })),
  { repeat: 'range', repeatCount: 3 },
  { repeat: 'surah', repeatCount: 0 },
];

/** Returns the first choice after the last one, and after one that isn't offered. */
export const nextOption = <Value>(choices: readonly Value[], chosen: Value): Value =>
  choices[(choices.indexOf(chosen) + 1) % choices.length];

export function nextRepeatChoice({ repeat, repeatCount }: Repeat): Repeat {
  const at = REPEAT_CHOICES.findLastIndex(
    (choice) => choice.repeat === repeat && (repeat !== 'ayah' || choice.repeatCount === repeatCount),
  );
  return REPEAT_CHOICES[(at + 1) % REPEAT_CHOICES.length];
}

export function repeatLabel(
  { repeat, repeatCount }: Repeat,
  range: { from: number; to: number } | null,
  { t, number }: Pick<I18n, 't' | 'number'>,
): string {
  const n = number(repeatCount);
  if (repeat === 'ayah') return repeatCount ? t('quran.repeat.ayah', { n }) : t('quran.repeat.ayahEndless');
  if (repeat === 'surah') return t('quran.repeat.surah');
  if (repeat !== 'range') return t('quran.repeat.off');
  if (!range) return t('quran.repeat.rangePick');
  const ends = { from: number(range.from), to: number(range.to) };
  return repeatCount ? t('quran.repeat.range', { ...ends, n }) : t('quran.repeat.rangeEndless', ends);
}

/** `endsAt` is 0 if the timer ends with the surah. */
type Sleep = { choice: number; endsAt: number; surah: number; lastAyah: number };

export const startSleep = (choice: number, now: number, surah: number, lastAyah: number): Sleep | null =>
  choice === 0 ? null : { choice, endsAt: choice > 0 ? now + choice * MINUTE_MS : 0, surah, lastAyah };

export const sleepOver = (sleep: Sleep, now: number, surah: number, ayah: number): boolean =>
  sleep.endsAt ? now >= sleep.endsAt : surah !== sleep.surah || ayah < sleep.lastAyah;

/** The time left in whole minutes, never below one. */
export function sleepLabel(sleep: Sleep | null, now: number, { t, duration }: Pick<I18n, 't' | 'duration'>) {
  if (!sleep) return t('quran.sleep.off');
  if (!sleep.endsAt) return t('quran.sleep.surah');
  return duration(Math.max(1, Math.ceil((sleep.endsAt - now) / MINUTE_MS)) * MINUTE_MS);
}
