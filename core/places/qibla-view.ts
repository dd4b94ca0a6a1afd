import { angleBetween, type GeoPoint, qibla } from '@/core/prayer/geo';
import type { I18n } from '@/core/text/i18n';
import { type CompassReading, type CompassState, compassLine } from './compass';
import { type QiblaNote, qiblaHeadingPoint, qiblaHeadingShown, qiblaNotes } from './qibla-layout';

// Texts of the qibla screen.

/** This near to the qibla, in degrees, the phone points at it. */
const FACING = 3;

export type QiblaView = {
  state: CompassState;
  /** Null at the Kaaba itself. */
  bearing: number | null;
  /** Where the phone points, or null if that isn't known. */
  heading: number | null;
  headingRow: { degrees: string; point: string; spoken: string } | null;
  facing: boolean;
  /** Which way to turn. */
  status: string;
  /** The whole dial in words. */
  spoken: string;
  facts: { bearing: string; distance: string };
  notes: { note: QiblaNote; text: string }[];
};

export function qiblaView(from: GeoPoint, reading: CompassReading, i18n: I18n): QiblaView {
  const { t, number } = i18n;
  const { bearing, distanceKm } = qibla(from);
  const heading = reading.state === 'live' ? reading.heading : null;
  const degrees = bearing === null ? '' : number(qiblaHeadingShown(bearing));
  const { facing, status } = turnText(bearing, heading, i18n);
  const noteText = (note: QiblaNote) => {
    if (note === 'allow') return t('qibla.allow.help');
    if (note !== 'waiting') return t(`qibla.${note}`);
    const line = compassLine(reading.state);
    return line ? t(line, { degrees }) : '';
  };
  return {
    state: reading.state,
    bearing,
    heading,
    headingRow: heading === null || bearing === null ? null : headingText(heading, i18n),
    facing,
    status,
    spoken: bearing === null ? status : `${t('qibla.bearing', { degrees })}. ${status}`.trim(),
    facts: { bearing: degrees ? `${degrees}°` : '—', distance: number(Math.round(distanceKm)) },
    notes: qiblaNotes(reading, bearing !== null).map((note) => ({ note, text: noteText(note) })),
  };
}

function turnText(bearing: number | null, heading: number | null, { t }: I18n) {
  if (bearing === null) return { facing: false, status: t('qibla.atKaaba') };
  if (heading === null) return { facing: false, status: '' };
  // Measured from the qibla, so that facing right away from it means turning right.
  const past = angleBetween(bearing, heading);
  if (Math.abs(past) <= FACING) return { facing: true, status: t('qibla.facing') };
  return { facing: false, status: t(past > 0 ? 'qibla.turnLeft' : 'qibla.turnRight') };
}

function headingText(heading: number, { t, number }: I18n) {
  const degrees = number(qiblaHeadingShown(heading));
  const point = t(qiblaHeadingPoint(heading));
  return { degrees: `${degrees}°`, point, spoken: t('qibla.heading', { degrees, point }) };
}
