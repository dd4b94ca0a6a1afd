import { adhanTapTarget } from '@/core/adhan/sound';
import { ADHAN_SOUNDS } from '@/core/document/terms';
import { NOTICE_KINDS, type NoticeData, type NoticeKind, noticeKindOf } from '@/core/notices/notices';
import { planNoticeReading } from '@/core/plans/reminders';
import { FARD, type FardPrayer } from '@/core/prayer/terms';

/** A notice that the user has tapped; its data may come from an older version of the app. */
export type TappedNotice = {
  id: string;
  data: Partial<Record<keyof NoticeData, unknown>>;
  /** When it was shown, in ms. */
  firedAt: number;
  /** The button that was pressed, or null for the notice itself. */
  action: string | null;
};

type TapContext = { now: number; quietNow: boolean };

export type NoticeRoute =
  | { to: 'home' }
  | { to: 'adhan'; prayer: FardPrayer; at: string; id: string }
  | { to: 'fastLater'; day: string }
  | { to: 'plan'; reading: string };

type Rule = (tapped: TappedNotice, context: TapContext) => NoticeRoute | null;

const HOME: NoticeRoute = { to: 'home' };
const nowhere: Rule = () => null;

const NOTICE_ROUTES: Record<NoticeKind, Rule> = {
  adhan: ({ id, data, firedAt, action }, context) => {
    if (action) return null;
    const prayer = FARD.find((name) => name === data.prayer);
    if (!prayer) return HOME;
    const sound = ADHAN_SOUNDS.find((name) => name === data.sound);
    const target = adhanTapTarget({ prayer, firedAt, sound, silent: Boolean(data.silent), ...context });
    return target === 'adhan' ? { to: 'adhan', prayer, at: new Date(firedAt).toISOString(), id } : HOME;
  },
  afterIftar: ({ id, action }) => {
    if (!action) return HOME;
    if (action !== 'fast.later') return null;
    const [, day] = /^fast:(\d{4}-\d{2}-\d{2})$/.exec(id) ?? [];
    return day ? { to: 'fastLater', day } : HOME;
  },
  lastTen: ({ action }) => (action ? null : HOME),
  plan: ({ id, action }) => {
    if (action) return null;
    const reading = planNoticeReading(id);
    return reading ? { to: 'plan', reading } : HOME;
  },
  runsOut: nowhere,
  iqamah: nowhere,
  eid: nowhere,
  iftarCountdown: nowhere,
  stillRight: nowhere,
};

/** Where a tapped notice leads, or null if the app stays where it is. */
export function noticeRoute(tapped: TappedNotice, context: TapContext): NoticeRoute | null {
  const kind = kindOf(tapped);
  return kind && NOTICE_ROUTES[kind](tapped, context);
}

/** Whether the app has to remove a tapped notice: the phone leaves an adhan, which goes on sounding. */
export const dismissesNotice = ({ data }: TappedNotice): boolean => Boolean(data.prayer);

function kindOf({ id, data }: TappedNotice): NoticeKind | null {
  const { kind, prayer } = data;
  if (typeof kind === 'string' && Object.hasOwn(NOTICE_KINDS, kind)) return kind as NoticeKind;
  return noticeKindOf(id) ?? (FARD.some((name) => name === prayer) ? 'adhan' : null);
}
