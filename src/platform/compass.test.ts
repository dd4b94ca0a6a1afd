import { expect, test, vi } from 'vitest';
import type { Heading } from './compass.types';

const phone = vi.hoisted(() => ({ locationOn: false }));

vi.mock('./location', () => ({ location: { permission: async () => ({ granted: true }) } }));
vi.mock('expo', () => ({ requireOptionalNativeModule: () => ({ quarterTurns: () => 0 }) }));
vi.mock('expo-screen-orientation', () => {
  const Orientation = { UNKNOWN: 0, PORTRAIT_UP: 1, PORTRAIT_DOWN: 2, LANDSCAPE_LEFT: 3, LANDSCAPE_RIGHT: 4 };
  return { Orientation, getOrientationAsync: async () => Orientation.LANDSCAPE_RIGHT }; // as in a window wider than high
});
vi.mock('expo-location', () => ({
  enableNetworkProviderAsync: async () => {
    phone.locationOn = true;
  },
  watchHeadingAsync: async (notify: (heading: object) => void) =>
    notify({ trueHeading: -3, magHeading: 2, accuracy: 3 }),
}));

test('in the lower half of an upright phone’s screen the heading is that of the phone', async () => {
  const { compass } = await vi.importActual<typeof import('./compass')>('./compass.ts');
  const headings: Heading[] = [];
  await compass.watch((heading) => headings.push(heading));
  await vi.waitFor(() => expect(headings).toEqual([{ degrees: 357, accuracy: 3, trueNorth: true }]));
});

test('whoever asks for true north, and has allowed the location, is asked to turn it on', async () => {
  const { compass } = await vi.importActual<typeof import('./compass')>('./compass.ts');
  expect(await compass.ask()).toBe(true);
  expect(phone.locationOn).toBe(true);
});
