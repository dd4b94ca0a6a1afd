import { angleBetween, normalizeDegrees } from '@/core/prayer/geo';
import { type CompassReading, type CompassState, compassLine } from './compass';

// Sizes and marks of the qibla screen.

/** The room that the words above and below the dial take. */
const QIBLA_AROUND = 230;
const QIBLA_DIAL_LEAST = 180;
const DIAL_MAX = 400;
const DIAL_SIDES = 40;
const DIAL_SHARE = 0.46;
/** The height of the row that shows where the phone points. */
const QIBLA_HEADING = 38;
/** The Kaaba takes the place of the small marks that are within this many degrees of the qibla. */
const QIBLA_BETWEEN_CLEAR = 20;
const QIBLA_ALLOW = 118;
const QIBLA_NOTE = 36;

/** From north clockwise, an eighth of a turn apart. */
const QIBLA_WINDS = [
  'qibla.north',
  'qibla.northeast',
  'qibla.east',
  'qibla.southeast',
  'qibla.south',
  'qibla.southwest',
  'qibla.west',
  'qibla.northwest',
] as const;

type Wind = (typeof QIBLA_WINDS)[number];
export type DialMark = { key: Wind; angle: number };

const MARKS: readonly DialMark[] = QIBLA_WINDS.map((key, at) => ({ key, angle: at * 45 }));
export const CARDINALS = MARKS.filter(({ angle }) => angle % 90 === 0);
const BETWEEN = MARKS.filter(({ angle }) => angle % 90 !== 0);

export function qiblaHeadingRoom(
  state: CompassState,
  hasBearing: boolean,
  height: number,
  top: number,
  bottom: number,
): number {
  const roomy = height - top - bottom - QIBLA_AROUND - QIBLA_HEADING >= QIBLA_DIAL_LEAST;
  return roomy && hasBearing && canShowHeading(state) ? QIBLA_HEADING : 0;
}

const canShowHeading = (state: CompassState) => state !== 'permission' && state !== 'none';

export function qiblaDialSize(
  width: number,
  height: number,
  top: number,
  bottom: number,
  under = 0,
  heading = 0,
): number {
  const left = height - top - bottom - QIBLA_AROUND - under - heading;
  return Math.min(width - DIAL_SIDES, height * DIAL_SHARE, DIAL_MAX, Math.max(QIBLA_DIAL_LEAST, left));
}

/** "waiting" says what the compass is doing, "magnetic" that it only knows magnetic north. */
export type QiblaNote = 'allow' | 'waiting' | 'calibrate' | 'magnetic';

/** Below this a compass needs to be moved about before it can be trusted. */
const GOOD_ACCURACY = 2;

export function qiblaNotes(
  reading: CompassReading,
  hasBearing: boolean,
  hasLine = compassLine(reading.state) !== undefined,
): QiblaNote[] {
  if (!hasBearing) return [];
  if (reading.state !== 'live')
    return reading.state === 'permission' ? ['allow'] : hasLine ? ['waiting'] : [];
  const notes: QiblaNote[] = [];
  if ((reading.accuracy ?? GOOD_ACCURACY) < GOOD_ACCURACY) notes.push('calibrate');
  if (!reading.trueNorth) notes.push('magnetic');
  return notes;
}

export const qiblaUnder = (allow: boolean, notes: number) =>
  (allow ? QIBLA_ALLOW : 0) + QIBLA_NOTE * Math.max(0, notes);

export function qiblaUnderNotes(notes: readonly QiblaNote[]): number {
  const allow = notes.includes('allow');
  return qiblaUnder(allow, notes.length - Number(allow));
}

type Window = { width: number; height: number; top: number; bottom: number };
type Shown = { state: CompassState; hasBearing: boolean; notes: readonly QiblaNote[] };

/** The size of the dial, whether the row with the heading shows, and whether the words are beside the dial. */
export function qiblaLayout(
  { width, height, top, bottom }: Window,
  compact: boolean,
  { state, hasBearing, notes }: Shown,
) {
  if (compact && width > height) {
    const size = Math.max(QIBLA_DIAL_LEAST, Math.min(height - top - bottom, width * DIAL_SHARE));
    return { beside: true, size, row: hasBearing && canShowHeading(state) };
  }
  const heading = qiblaHeadingRoom(state, hasBearing, height, top, bottom);
  const under = qiblaUnderNotes(notes);
  const size = qiblaDialSize(width, height, top, bottom, under, heading);
  const spare = height - top - bottom - QIBLA_AROUND - under - heading - size;
  // Where there is room to spare the row stays, so that the dial keeps its place when the compass gives up.
  return { beside: false, size, row: heading > 0 || spare >= QIBLA_HEADING };
}

export const qiblaBetweenMarks = (bearing: number | null): readonly DialMark[] =>
  bearing === null
    ? BETWEEN
    : BETWEEN.filter(({ angle }) => Math.abs(angleBetween(bearing, angle)) > QIBLA_BETWEEN_CLEAR);

/** Whole degrees, as people say a direction: never 360. */
export const qiblaHeadingShown = (heading: number) => normalizeDegrees(Math.round(heading));

export const qiblaHeadingPoint = (heading: number): Wind =>
  QIBLA_WINDS[Math.round(qiblaHeadingShown(heading) / 45) % QIBLA_WINDS.length];
