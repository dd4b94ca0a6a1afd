import { expect, test } from 'vitest';
import { backgroundImage } from '@/src/platform/background-image';
import { type GradientSpec, gradientBackground, stopColor } from './Gradient';

test.each([
  ['#04101a', 0, 'rgba(4, 16, 26, 0)'],
  ['#ABC', 0.5, 'rgba(170, 187, 204, 0.5)'],
  ['rgba(0, 0, 0, 0.5)', undefined, 'rgba(0, 0, 0, 0.5)'],
])('%s at opacity %s is %s', (color, opacity, text) => {
  expect(stopColor(color, opacity)).toBe(text);
});

test('an opacity needs hex digits', () => {
  expect(() => stopColor('rgba(0, 0, 0, 0.5)', 0.5)).toThrow('needs a hex colour, not "rgba(0, 0, 0, 0.5)"');
  expect(() => stopColor('#abcd', 0.5)).toThrow();
});

const stops = [
  [0, '#fff'],
  [0.958, '#04101a', 0.5],
] as const;

test.each<[GradientSpec, string]>([
  [{ stops, linear: 116 }, 'linear-gradient(116deg'],
  [{ stops, linear: 'bottom right' }, 'linear-gradient(to bottom right'],
  [
    { stops, radial: { at: [0.5, 0], radius: [1.1, 0.575] } },
    'radial-gradient(ellipse 110% 57.5% at left 50% top 0%',
  ],
])('%o in the browser', (spec, start) => {
  const style = { backgroundImage: `${start}, #fff 0%, rgba(4, 16, 26, 0.5) 95.8%)` };
  expect(backgroundImage(gradientBackground(spec))).toEqual(style);
});

test('one record is converted once', () => {
  const spec: GradientSpec = { stops, linear: 0 };
  expect(gradientBackground(spec)).toBe(gradientBackground(spec));
});
