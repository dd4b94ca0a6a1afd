import type { Settings } from '@/core/document/document';
import { type DeviceRecords, putAway, type WindowKey, windowKeyAt } from '@/core/document/records';
import type { CompanionLevel } from '@/core/document/terms';
import { DAY_MS, HOUR_MS } from '@/core/numbers';
import { type CivilDate, placeDateAt } from '@/core/prayer/civil-date';
import type { PrayerContext } from '@/core/prayer/context';
import type { FardPrayer } from '@/core/prayer/terms';
import { COMPANION, type Thought } from './content';
import { companionLevel } from './level';

// One small thing to do after a prayer: a question, a verse, a good deed or ten verses.

/** How long after sunrise the question still has its heading for the morning. */
const MORNING_HEADING_MS = HOUR_MS;
export type InvitationKind = 'question' | 'verse' | 'deed' | 'tenVerses';
export type Invitation = {
  kind: InvitationKind;
  window: WindowKey;
  thought: Thought | null;
  heading: boolean;
};

/** The thought for a date, the same on every phone. */
export function thoughtOfDay(date: CivilDate): Thought {
  const { thoughts } = COMPANION;
  const day = Date.parse(date) / DAY_MS;
  return thoughts[((day % thoughts.length) + thoughts.length) % thoughts.length];
}

const INVITATIONS: Partial<Record<FardPrayer, { kind: InvitationKind; level?: CompanionLevel }>> = {
  fajr: { kind: 'question' },
  dhuhr: { kind: 'verse' },
  asr: { kind: 'deed', level: 'full' },
  isha: { kind: 'tenVerses', level: 'full' },
};

/** What the companion offers until the next prayer, unless the user has put it away. */
export function invitationAt(
  context: PrayerContext,
  settings: Settings,
  device: DeviceRecords,
): Invitation | null {
  const { at, previous, today } = context;
  const invitation = INVITATIONS[previous.prayer];
  if (!invitation) return null;
  const { kind, level } = invitation;
  const zone = settings.location.zone ?? '';
  const window = windowKeyAt(context, zone);
  if ((level && level !== companionLevel(at, settings)) || putAway(device, kind, window)) return null;
  return {
    kind,
    window,
    thought: level ? null : thoughtOfDay(placeDateAt(previous.start, zone)),
    heading: kind !== 'question' || Number(at) < Number(today.sunrise) + MORNING_HEADING_MS,
  };
}

export function withNotNow(device: DeviceRecords, kind: InvitationKind, window: WindowKey): DeviceRecords {
  return putAway(device, kind, window) ? device : { ...device, notNow: { ...device.notNow, [kind]: window } };
}
