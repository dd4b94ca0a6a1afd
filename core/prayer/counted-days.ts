import { type CountedDays, hijriOfDay } from './hijri';

/**
 * The months that change when one begins on another day than the calendar's. Each has 29 or 30 days, so those around it
 * begin on another day as well, until the calendar fits again. `first` is a day number, a few days off at most.
 */
export function countedFrom(first: number, adjustDays: number): CountedDays[] {
  const counted: CountedDays[] = [];
  const calendar = (day: number) => hijriOfDay(day + adjustDays);
  const beginningOf = (day: number) => day - calendar(day).day + 1;
  const add = (from: number, next: number, inCalendar: number) => {
    const { month, year } = calendar(inCalendar);
    counted.push({ from, to: next - 1, first: from, month, year });
  };
  const expected = beginningOf(first + 14);

  for (let [own, theirs] = [first, expected]; own !== theirs; ) {
    const next = beginningOf(theirs + 40); // always a day of the next month
    const ownNext = Math.min(own + 30, Math.max(own + 29, next));
    add(own, ownNext, theirs);
    [own, theirs] = [ownNext, next];
  }
  for (let [own, theirs] = [first, expected]; own !== theirs; ) {
    const before = beginningOf(theirs - 1);
    const ownBefore = Math.min(own - 29, Math.max(own - 30, before));
    add(ownBefore, own, before);
    [own, theirs] = [ownBefore, before];
  }
  return counted;
}
