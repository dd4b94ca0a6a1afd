import { useMemo, useState } from 'react';
import {
  type CalendarSizes,
  calendarLineGuess,
  calendarMonthParts,
  calendarMonthPartsOf,
} from '@/core/stage/calendar-fit';
import { useFontScale } from '@/src/platform/font-scale';
import { useTextScale } from '@/src/ui/display';

type Measured = Partial<Record<'heading' | 'weekdays' | 'line' | 'event', number>>;

/** The heights of the month's parts: guessed until they have been measured. */
export function useMonthSizes(tablet: boolean) {
  const fontScale = useFontScale();
  const textSize = useTextScale()(100);
  const key = `${fontScale} ${textSize} ${tablet}`;
  const [{ of, ...measured }, setMeasured] = useState<Measured & { of: string }>({ of: key });
  const { heading, weekdays, event, line = calendarLineGuess(fontScale) } = of === key ? measured : {};

  const onHeight = useMemo(() => {
    const setHeight = (part: keyof Measured) => (height: number) =>
      setMeasured((now) => {
        const known: Measured & { of: string } = now.of === key ? now : { of: key };
        // The heading's height never shrinks, or the layout would jump with each shorter name.
        const least = part === 'heading' ? (known.heading ?? 0) : 0;
        const next = Math.max(least, Math.ceil(height));
        return known[part] === next ? now : { ...known, [part]: next };
      });
    return {
      heading: setHeight('heading'),
      weekdays: setHeight('weekdays'),
      line: setHeight('line'),
      event: setHeight('event'),
    };
  }, [key]);

  const guess = calendarMonthParts(tablet, fontScale, textSize / 100);
  const sizes: CalendarSizes =
    heading && weekdays
      ? calendarMonthPartsOf(heading, weekdays, event ?? guess.event, line)
      : { ...guess, event: event ?? guess.event };
  return { sizes, line, onHeight };
}
