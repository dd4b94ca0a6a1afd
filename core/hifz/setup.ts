import type { HifzSettings } from '@/core/document/document';
import { HIFZ_LESSON_SIZES } from '@/core/document/terms';
import type { I18n } from '@/core/text/i18n';

// The set-up of the lessons: who learns, and how much a day.

/** What the user chooses in the set-up, before it is saved. */
export type SetupChoice = {
  who: HifzSettings['who'];
  unit: HifzSettings['lessonUnit'];
  /** Ayahs a day, for the unit "ayah". */
  size: number;
  repeats: number;
  dua: boolean;
};

/** The usual lesson of a child and of an adult. */
export const PRESETS = {
  child: { who: 'child', unit: 'ayah', size: 3, repeats: 10 },
  adult: { who: 'adult', unit: 'ayah', size: 5, repeats: 3 },
} satisfies Record<HifzSettings['who'], Omit<SetupChoice, 'dua'>>;

export const choiceOf = ({ who, lessonUnit, newAyahs, repeats, opening }: HifzSettings): SetupChoice => ({
  who,
  unit: lessonUnit,
  size: newAyahs,
  repeats,
  dua: opening.dua,
});

export function withSetup(hifz: HifzSettings, { who, unit, size, repeats, dua }: SetupChoice): HifzSettings {
  const newLearner = who !== hifz.who || !hifz.setup;
  return {
    ...hifz,
    who,
    lessonUnit: unit,
    newAyahs: unit === 'ayah' ? size : hifz.newAyahs,
    repeats,
    opening: { ...hifz.opening, dua },
    showMeaning: newLearner ? who === 'adult' : hifz.showMeaning,
    setup: true,
  };
}

/** The usual sizes, and the chosen one. */
export function sizeOptions({ unit, size }: Pick<SetupChoice, 'unit' | 'size'>, { t, count }: I18n) {
  const sizes = new Set<number>([...HIFZ_LESSON_SIZES, ...(unit === 'ayah' ? [size] : [])]);
  return [
    ...[...sizes].sort((a, b) => a - b).map((n) => ({ value: `ayah:${n}`, label: count('ayah', n) })),
    { value: 'half', label: t('hifzSide.setup.size.half') },
    { value: 'page', label: t('hifzSide.setup.size.page') },
  ];
}

export const sizeOf = (value: string): Partial<SetupChoice> =>
  value === 'half' || value === 'page'
    ? { unit: value }
    : { unit: 'ayah', size: Number(value.slice('ayah:'.length)) };
