import type { HomeHero } from '@/core/home/hero';

/** The hero as a screen reader tells it. */
export function heroAccessibilityLabel({
  label,
  name,
  begins,
  iqamah,
  steps,
  sign,
  line,
  extra,
}: HomeHero): string {
  const times = steps?.length ? steps : [begins, ...(iqamah ? [iqamah] : [])];
  const countdown = line.map(({ text }) => text).join('');
  const told = times.map((each) => `${each.label} ${each.time}`);
  return [label, name, ...told, sign.label, countdown, extra].filter(Boolean).join('. ');
}
