import type { HomeHero } from './hero';

/** What a screen reader says for the hero. */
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
  const spokenTimes = times.map((each) => `${each.label} ${each.time}`);
  return [label, name, ...spokenTimes, sign.label, countdown, extra].filter(Boolean).join('. ');
}
