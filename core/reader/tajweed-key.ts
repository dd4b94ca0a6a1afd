import { TAJWEED_GROUPS, type TajweedGroup } from '@/core/quran/tajweed';
import type { TextKey } from '@/core/text/en';

/** A colour of the tajweed text, with the rule that it marks. */
export type TajweedKeyRow = { ink: string; name: TextKey; say: TextKey };

/** The colours inside the fonts of the printed pages. */
const PRINTED = [
  ['#e30000', 'madd6'],
  ['#ff5e8e', 'madd45'],
  ['#ff8e3b', 'madd246'],
  ['#ffc1e0', 'madd2'],
  ['#26b55d', 'print.nasal'],
  ['#00deff', 'qalqalah'],
  ['#999999', 'print.unsaid'],
] as const;

type Rule = TajweedGroup | (typeof PRINTED)[number][1];

const row = (ink: string, rule: Rule): TajweedKeyRow => ({
  ink,
  name: `reader.tajweed.${rule}`,
  say: `reader.tajweed.${rule}.say`,
});

export const PRINTED_KEY: readonly TajweedKeyRow[] = PRINTED.map(([ink, rule]) => row(ink, rule));

/** The colours in which the app marks a text by itself. */
export const groupKey = (inks: Record<TajweedGroup, string>): readonly TajweedKeyRow[] =>
  TAJWEED_GROUPS.map((group) => row(inks[group], group));
