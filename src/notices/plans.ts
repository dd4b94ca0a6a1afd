import {
  planAfterIftarNotices,
  planEidPrayerNotices,
  planLastTenNotices,
  type SeasonPlanInput,
} from '@/core/companion/notices';
import type { NoticeKind, PlannedNotice } from '@/core/notices/notices';
import { planReminderNotices } from '@/core/plans/reminders';
import { tabReadings } from '@/core/quran-tab/readings';

type Plan = (input: SeasonPlanInput) => PlannedNotice[];

/** What plans each kind of notice beside the adhans. The app keeps to it while it is open and while it is closed. */
export const NOTICE_PLANS = {
  afterIftar: planAfterIftarNotices,
  lastTen: planLastTenNotices,
  eid: planEidPrayerNotices,
  plan: (input) => planReminderNotices({ ...input, readings: tabReadings(input.settings, input.i18n) }),
} as const satisfies Partial<Record<NoticeKind, Plan>>;

export const PLANNED_KINDS = Object.keys(NOTICE_PLANS) as (keyof typeof NOTICE_PLANS)[];
