import { expect, test } from 'vitest';
import { KAABA, qibla } from '@/core/prayer/geo';
import { createI18n } from '@/core/text/i18n';
import type { CompassReading } from './compass';
import { qiblaView } from './qibla-view';

const i18n = createI18n('en-US');
const london = { lat: 51.5074, lng: -0.1278 };
const { bearing } = qibla(london) as { bearing: number };
const pointing = (heading: number): CompassReading => ({
  state: 'live',
  heading: (heading + 360) % 360,
  accuracy: 3,
  trueNorth: true,
});

test.each([
  [3.5, 'Turn left'],
  [2.9, 'Facing the Qibla'],
  [0, 'Facing the Qibla'],
  [-2.9, 'Facing the Qibla'],
  [-3.5, 'Turn right'],
  [179, 'Turn left'],
  [-179, 'Turn right'],
])('%d° past the qibla: %s', (past, status) => {
  const view = qiblaView(london, pointing(bearing + past), i18n);
  expect(view).toMatchObject({ status, facing: status === 'Facing the Qibla' });
  expect(view.spoken).toBe(`119° from north. ${status}`);
});

test('right on the edge the phone still faces the qibla, and from the opposite direction the turn is to the right', () => {
  // Due south of the Kaaba the qibla is north itself, so that these angles are exact.
  const south = { lat: 0, lng: KAABA.lng };
  const status = (heading: number) => qiblaView(south, pointing(heading), i18n).status;
  expect([3, -3].map(status)).toEqual(['Facing the Qibla', 'Facing the Qibla']);
  expect(status(180)).toBe('Turn right');
});

test('without a compass the bearing is given in words', () => {
  const view = qiblaView(london, { state: 'none' }, i18n);
  expect(view).toMatchObject({ headingRow: null, status: '', spoken: '119° from north.' });
  expect(view.facts).toEqual({ bearing: '119°', distance: '4794' });
  expect(view.notes.map(({ text }) => text)).toEqual([
    'This device has no compass. Face 119° from north (clockwise from north).',
  ]);
});

test('at the Kaaba there is nothing to turn to', () => {
  expect(qiblaView(KAABA, pointing(90), i18n)).toMatchObject({
    bearing: null,
    headingRow: null,
    status: 'You are at the Kaaba.',
    spoken: 'You are at the Kaaba.',
    facing: false,
    facts: { bearing: '—', distance: '0' },
    notes: [],
  });
});
