import { expect, test } from 'vitest';
import {
  calendarDrawn,
  calendarFit,
  calendarMonthParts,
  calendarParts,
  calendarScrollTo,
} from './calendar-fit';

const sizes = calendarMonthParts(false);

test('guesses its heights by the text size, and never smaller than usual', () => {
  expect(sizes).toEqual({ head: 222, event: 62, heading: 141, weekdays: 13 });
  expect(calendarMonthParts(false, 0.8)).toEqual(sizes);
  expect(calendarParts(false, 2).weekdays).toBe(26);
});

test.each([
  ['a tall phone shows large days and all events', 915, 120, 90, false, { cell: 50, events: 2 }],
  ['a short one gives up its events', 640, 120, 90, false, { cell: 34, events: 0 }],
  ['a shorter one scrolls', 560, 120, 90, false, { cell: 33, events: 2, scroll: true }],
  ['on its side, the heading stands beside', 412, 60, 60, true, { cell: 36, events: 1, beside: true }],
  ['lower still, the days shrink', 350, 60, 60, true, { cell: 25, events: 0, beside: true, inline: true }],
  [
    'with no room at all it scrolls beside its heading',
    280,
    60,
    60,
    true,
    { cell: 20, events: 2, beside: true, inline: true, scroll: true },
  ],
])('%s', (_, height, top, bottom, landscape, layout) => {
  const usual = { small: false, beside: false, inline: false, scroll: false };
  const fit = calendarFit(height, top, bottom, 2, 6, false, sizes, landscape);
  expect(fit).toEqual({ ...usual, ...layout });
  if (!fit.scroll) expect(calendarDrawn(fit, sizes, 6)).toBeLessThanOrEqual(height - top - bottom);
});

test('a tablet keeps its large days as long as they fit', () => {
  const tablet = calendarMonthParts(true);
  expect(calendarFit(1280, 120, 90, 2, 6, true, tablet)).toMatchObject({ cell: 70, events: 2, small: false });
  expect(calendarFit(800, 120, 90, 2, 6, true, tablet)).toMatchObject({ small: true, scroll: false });
  const onItsSide = calendarFit(800, 120, 90, 2, 6, true, tablet, true);
  expect(onItsSide).toMatchObject({ cell: 70, events: 2, small: false, beside: true });
});

test('a scrolling month is scrolled to the week of today, and never through its heading', () => {
  const layout = calendarFit(560, 120, 90, 2, 6, false, sizes);
  const gridTop = 24 + sizes.heading + 18 + sizes.weekdays + 8;
  expect(calendarScrollTo(layout, sizes, 0, 350)).toBe(0);
  const lastWeek = gridTop + 6 * 33 + 5 * 3 + 8;
  expect(calendarScrollTo(layout, sizes, 5, 350), 'past the heading').toBe(gridTop - sizes.weekdays - 16);
  expect(calendarScrollTo(layout, sizes, 5, 150)).toBe(lastWeek - 150);
  expect(calendarScrollTo(layout, sizes, -1, 350)).toBe(0);
  expect(calendarScrollTo({ ...layout, scroll: false }, sizes, 5, 350)).toBe(0);
});
