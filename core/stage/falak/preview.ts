import type { Settings } from '@/core/document/document';
import type { Point } from '@/core/geometry';
import { iqamahOf } from '@/core/masjid/iqamah';
import { MINUTE_MS } from '@/core/numbers';
import type { PrayerContext } from '@/core/prayer/context';
import type { FardPrayer } from '@/core/prayer/terms';
import { falakGemMoment, falakHourAngleAt, falakScrubTime, falakSnap, type Gem } from './dial';
import type { Fit } from './placement';
import type { FalakRender } from './render';
import { FALAK_WINDOW_MS } from './view';

// The falak can show another moment of the day than now: that of a tapped prayer, or of the hour that the user drags
// the bead to.

/** Prayers without an iqamah are previewed as if it were this long after their beginning. */
export const SAMPLE_IQAMAH_MINUTES = 10;

/** `id` tells two taps on the same prayer apart: each dives anew. */
export type FalakPreview = { at: Date } & ({ kind: 'tap'; id: number } | { kind: 'drag'; hourAngle: number });

/** What a tap on a prayer of today shows: its time just after the window before the iqamah has opened. */
export function tappedMoment(
  prayer: FardPrayer,
  { today }: Pick<PrayerContext, 'today'>,
  settings: Settings,
): Date {
  const start = today[prayer];
  const iqamah = iqamahOf(prayer, start, settings);
  return falakGemMoment(start, iqamah?.inTime ? iqamah.at : null, SAMPLE_IQAMAH_MINUTES, FALAK_WINDOW_MS);
}

export type Dial = { render: FalakRender; fit: Fit; gems: readonly Gem[] };

/** The hour on the ring nearest to a point of the stage: a prayer's own time close to its gem, else a whole minute. */
export function draggedMoment({ render, fit, gems }: Dial, { x, y }: Point, dhuhr: Date) {
  const touched = falakHourAngleAt(render, (x - fit.left) / fit.scale, (y - fit.top) / fit.scale);
  const { hourAngle, prayer } = falakSnap(touched, gems);
  const time = Number(falakScrubTime(hourAngle, dhuhr));
  return { hourAngle, prayer, at: new Date(prayer ? time : Math.round(time / MINUTE_MS) * MINUTE_MS) };
}
