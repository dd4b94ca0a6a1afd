import { dayNumberOf } from '@/core/prayer/civil-date';
import type { I18n } from '@/core/text/i18n';
import shapes from './name-shapes.json';
import names from './names.json';
import { mod } from './turn';

export type NameRecord = { number: number; arabic: string; transliteration: string; meaning: string };

/** The 99 Names of Allah in the order in which they are commonly told. */
export const NAMES: { names: readonly NameRecord[]; sources: Record<string, string> } = {
  names,
  sources: {
    name: 'Jami’ at-Tirmidhi 3507, with Al Ahad as the common list has it',
    via: 'written for this app',
    meanings: 'short glosses written for this app',
    sha256: '6e24affc7aa635326b927e0687b17ecd2175b7878ebce799c49cbb0ac677e97f',
  },
};

/** Each calendar day has its Name, and after 99 days they begin again. */
export const nameOfTheDay = ({ names }: Pick<typeof NAMES, 'names'>, date: Date): NameRecord | undefined =>
  names[mod(dayNumberOf(date), names.length)];

export type NameCardView = Omit<NameRecord, 'number'> & {
  label: string;
  position: string;
  dayPosition: string;
};

export function nameCardView({ number, ...name }: NameRecord, i18n: I18n): NameCardView {
  const place = { number: i18n.number(number) };
  return {
    ...name,
    label: i18n.t('names.label'),
    position: i18n.t('names.position', place),
    dayPosition: i18n.t('names.dayPosition', place),
  };
}

/** What stays free on every side of a Name's picture for its glow, as a share of the writing's longer side. */
export const NAMES_PAD = 0.11;
/** Width and height of each Name's pictures, in pixels. */
export const NAMES_SHAPES = shapes as unknown as readonly (readonly [width: number, height: number])[];

/** Width over height of a Name's writing. */
export function nameAspect(number: number): number {
  const [width, height] = NAMES_SHAPES[number - 1] ?? [1, 1];
  const free = (2 * NAMES_PAD * Math.max(width, height)) / (1 + 2 * NAMES_PAD);
  return (width - free) / (height - free);
}

/** The largest box for a Name's writing. */
export function nameBox(number: number, maxWidth: number, maxHeight: number) {
  const aspect = nameAspect(number);
  const w = Math.max(1, Math.min(maxWidth, maxHeight * aspect));
  return { w, h: w / aspect };
}
