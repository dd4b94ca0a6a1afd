// @vitest-environment jsdom
import { cleanup, render } from '@testing-library/react';
import type { ReactElement } from 'react';
import { afterEach, expect, test } from 'vitest';
import { ICON_NAMES, Icon, type IconName, PlaceIcon, PrayerIcon } from './Icon';

afterEach(cleanup);

function draw(icon: ReactElement) {
  const svg = render(icon).container.querySelector('svg') as SVGElement;
  const strokes = Array.from(svg.querySelectorAll('path'), (path) => path.getAttribute('stroke-width'));
  return { svg, strokes };
}

test.each<[IconName, number | undefined, string | null]>([
  ['chevronLeft', undefined, '2'],
  ['list', undefined, '1.8'],
  ['list', 2, '2'],
  ['tv', undefined, '1.7'],
  ['wudu', undefined, '1.7'],
  ['play', 3, null], // filled
])('%s asked for at %s is drawn with a line of %s', (name, strokeWidth, stroke) => {
  expect(draw(<Icon name={name} color="red" strokeWidth={strokeWidth} />).strokes).toEqual([stroke]);
});

test('parts of a glyph keep their own line', () => {
  expect(draw(<PlaceIcon name="quran" color="red" />).strokes).toEqual(['1.6', '1.3']);
});

test('a prayer glyph is wider than high', () => {
  const { svg } = draw(<PrayerIcon name="fajr" color="red" width={44} />);
  expect([svg.getAttribute('width'), svg.getAttribute('height')]).toEqual(['44', '36']);
});

test('a name that nobody knows leaves its room empty', () => {
  const { svg, strokes } = draw(<Icon name={'dragon' as IconName} color="red" size={30} />);
  expect([svg.getAttribute('width'), strokes]).toEqual(['30', []]);
  const isEmpty = (known: IconName) => !draw(<Icon name={known} color="red" />).svg.childElementCount;
  expect(ICON_NAMES.filter(isEmpty)).toEqual([]);
});
