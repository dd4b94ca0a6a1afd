import { expect, test } from 'vitest';
import { fakeAudio } from '@/core/player/fake-audio';
import { UserScroll } from './user-scroll';

function opened() {
  const { timers, now, advance } = fakeAudio(() => undefined);
  const scroll = new UserScroll({ timers, now });
  const reported: number[] = [];
  /** Moves the list to an ayah, and lets time pass. */
  const move = (ayah: number, ms: number) => {
    scroll.move(() => reported.push(ayah));
    advance(ms);
  };
  return { scroll, reported, move, advance };
}

test('a scroll by the user is reported once, where the list has come to rest', () => {
  const { scroll, reported, move, advance } = opened();
  move(1, 5000); // by the browser
  scroll.hold(true);
  move(2, 100);
  move(3, 100);
  scroll.hold(false);
  for (const ayah of [4, 5, 6]) move(ayah, 150); // it glides
  expect(reported).toEqual([]);
  advance(10);
  expect(reported).toEqual([6]);
  expect(scroll.end()).toBe(false);

  advance(1000);
  move(7, 500); // by ayahs that were added above
  scroll.hold(false); // after a tap
  move(8, 500);
  expect(reported).toEqual([6]);
});

test('a screen reader scrolls without a touch, and the place follows it', () => {
  const { scroll, reported, move } = opened();
  const moveTo = (ayah: number, height: number) => {
    scroll.scrollByCommand(height);
    move(ayah, 200);
  };
  moveTo(1, 900); // by ayahs that were added above
  moveTo(2, 1800);
  expect(reported).toEqual([]);
  moveTo(3, 1800);
  scroll.startAppScroll();
  moveTo(9, 1800);
  expect(reported).toEqual([3]);
  scroll.reset(); // another list, which grows to the same height
  move(9, 1000);
  moveTo(8, 1800);
  expect(reported).toEqual([3]);
});

test('a scroll that still glides counts when the user leaves, but not in another list', () => {
  const { scroll, reported, move, advance } = opened();
  scroll.hold(true);
  move(2, 50);
  expect(scroll.end()).toBe(true);
  expect(reported).toEqual([2]);

  move(3, 50);
  scroll.reset();
  move(4, 1000);
  advance(1000);
  expect(reported).toEqual([2]);
});

test('the list follows the recitation only while neither the user nor the app scrolls it', () => {
  const { scroll, reported, move, advance } = opened();
  const states = () => [scroll.isFree(), scroll.isInHand(), scroll.scrolledLast()];
  expect(states()).toEqual([true, false, false]);
  scroll.hold(true);
  advance(60_000);
  expect(states()).toEqual([false, true, true]);
  scroll.hold(false);
  advance(2499);
  expect(states()).toEqual([false, true, true]);
  advance(1);
  expect(states()).toEqual([true, false, true]);

  // The app takes over while the list still glides: the scroll before it is reported, its own isn't.
  scroll.hold(true);
  scroll.hold(false);
  move(2, 10);
  scroll.startAppScroll();
  expect(states()).toEqual([false, false, false]);
  move(3, 449);
  expect(states()).toEqual([false, false, false]);
  advance(1);
  expect(states()).toEqual([true, false, false]);
  expect(reported).toEqual([2]);
});
