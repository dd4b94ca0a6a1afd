import type { Settings } from '@/core/document/document';
import { iqamahOf } from '@/core/masjid/iqamah';
import { MINUTE_MS } from '@/core/numbers';
import type { PrayerContext, PrayerStart } from '@/core/prayer/context';
import type { FardPrayer } from '@/core/prayer/terms';
import { type TimelineSlot, timelineView } from '@/core/stage/timeline';
import type { I18n, TextPart } from '@/core/text/i18n';
import { appendCity, formatTimeIn } from '@/core/text/zone-times';
import {
  falakEarthFrame,
  falakEarthSet,
  falakGha,
  falakHourAngle,
  falakMoonElongation,
  falakMoonIndex,
  falakSunDeclination,
} from './sky';

/** The window opens this long before the iqamah, though never before the prayer begins, and stays open a little. */
export const FALAK_WINDOW_MS = 20 * MINUTE_MS;
export const FALAK_AFTER_IQAMAH_MS = 2 * MINUTE_MS;
/** For this long a prayer counts as just begun. */
export const FALAK_BEGIN_MS = MINUTE_MS;

export type FalakGem = TimelineSlot & { hourAngle: number };

/** One moment of the day on the falak. */
export type FalakView = {
  label: string;
  prayer: FardPrayer;
  name: string;
  begins: string;
  beginsLabel: string;
  iqamah: string | null;
  iqamahLabel: string;
  /** The iqamah is still ahead, or has only just begun. */
  iqamahLive: boolean;
  line: TextPart[];
  /** The ring of hours, or the window before the iqamah with a look at the region. */
  stage: 'dial' | 'window';
  /** How far the window has run, 0 to 1, and its length. */
  progress: number;
  windowMinutes: number;
  gems: FalakGem[];
  cityHourAngle: number;
  earthFrame: number;
  earthSet: number;
  moonIndex: number;
};

type Options = {
  /** A prayer without an iqamah is shown as if it had one so many minutes after its beginning. */
  sampleIqamahMinutes?: number;
  /** False shows the dial even in the window before an iqamah. */
  dive?: boolean;
};

const currentPrayer = ({ state, current }: PrayerContext): PrayerStart | null =>
  state === 'CURRENT_FARD_PRAYER' ? current : null;

const wholeMinutes = (ms: number) => Math.max(1, Math.round(ms / MINUTE_MS));

/** The part of a span that has passed, 0 to 1. */
function progressAt(at: Date, from: number, to: number) {
  return to > from ? Math.min(1, Math.max(0, (Number(at) - from) / (to - from))) : 1;
}

export function falakView(
  context: PrayerContext,
  settings: Settings,
  i18n: I18n,
  { sampleIqamahMinutes, dive = true }: Options = {},
): FalakView {
  const { at, next, msUntilNext, today } = context;
  const current = currentPrayer(context);
  const { prayer, start } = current ?? next;
  const event = iqamahOf(prayer, start, settings);
  const sample =
    !event && sampleIqamahMinutes ? new Date(Number(start) + sampleIqamahMinutes * MINUTE_MS) : null;
  const iqamah = event?.inTime ? event.at : sample;
  const jumuah = event?.jumuah === true;

  const opens = iqamah ? Math.max(Number(start), Number(iqamah) - FALAK_WINDOW_MS) : 0;
  const ahead = iqamah !== null && at < iqamah;
  const open =
    dive &&
    current !== null &&
    iqamah !== null &&
    Number(at) >= opens &&
    Number(at) < Number(iqamah) + FALAK_AFTER_IQAMAH_MS;
  const arrived = open && !ahead;

  const line = () => {
    if (arrived) return i18n.parts(jumuah ? 'falak.jumuahNow' : 'falak.iqamahNow', {});
    if (current && ahead) {
      const duration = i18n.duration(Number(iqamah) - Number(at));
      return i18n.parts(jumuah ? 'falak.jumuahIn' : 'falak.iqamahIn', { duration });
    }
    const begins = { prayer: i18n.prayer(next.prayer), duration: i18n.duration(msUntilNext) };
    return i18n.parts('card.beginsIn', begins);
  };
  const cityHourAngle = falakHourAngle(at, today.dhuhr);
  return {
    label: i18n.t(current ? 'card.now' : 'falak.next'),
    prayer,
    name: i18n.prayer(prayer),
    begins: i18n.time(start),
    beginsLabel: i18n.t(current ? 'falak.began' : 'falak.begins'),
    iqamah: event ? formatTimeIn(i18n, event.at, event.zone) : sample && i18n.time(sample),
    iqamahLabel: appendCity(
      i18n,
      i18n.t(sample ? 'falak.sampleIqamah' : jumuah ? 'falak.jumuah' : 'falak.iqamah'),
      event?.zone ?? '',
      at,
      'heading',
    ),
    iqamahLive: ahead || arrived,
    line: line(),
    stage: open ? 'window' : 'dial',
    progress: open ? progressAt(at, opens, Number(iqamah)) : 0,
    windowMinutes: open ? wholeMinutes(Number(iqamah) - opens) : 0,
    gems: timelineView(context, i18n).slots.map((slot) => ({
      ...slot,
      hourAngle: falakHourAngle(today[slot.prayer], today.dhuhr),
    })),
    cityHourAngle,
    earthFrame: falakEarthFrame(falakGha(cityHourAngle, settings.location.lng)),
    earthSet: falakEarthSet(falakSunDeclination(at)),
    moonIndex: falakMoonIndex(falakMoonElongation(at)),
  };
}

/** The view as a prayer begins. Its window is the whole time until the iqamah. */
export function falakMomentView(context: PrayerContext, settings: Settings, i18n: I18n): FalakView {
  const view = falakView(context, settings, i18n, { dive: false });
  const current = currentPrayer(context);
  if (!current) return view;
  const iqamah = iqamahOf(current.prayer, current.start, settings);
  if (!iqamah?.inTime) return { ...view, stage: 'window' };
  const [from, to] = [Number(current.start), Number(iqamah.at)];
  return {
    ...view,
    stage: 'window',
    progress: progressAt(context.at, from, to),
    windowMinutes: wholeMinutes(to - from),
  };
}

export type FalakMoment = { prayer: FardPrayer; key: string };

/** The prayer that has just begun. Null if its beginning was played already, or something covers the falak. */
export function falakBeginMoment(
  context: PrayerContext,
  gate: { inView: boolean; sheetUp: boolean; timesOpen: boolean; played: string },
): FalakMoment | null {
  const current = currentPrayer(context);
  if (!current || !gate.inView || gate.sheetUp || gate.timesOpen) return null;
  const since = Number(context.at) - Number(current.start);
  const key = `${current.prayer}:${Number(current.start)}`;
  return since >= 0 && since < FALAK_BEGIN_MS && key !== gate.played ? { prayer: current.prayer, key } : null;
}
