import { HOUR_MS } from '@/core/numbers';
import { planNoticeKey, planReminderNotices } from '@/core/plans/reminders';
import { tabReadings } from '@/core/quran-tab/readings';
import { scheduleNotices } from '@/src/notices/schedule';
import { useSync } from '@/src/notices/use-sync';
import { permissions } from '@/src/state/permissions';
import { settings } from '@/src/state/settings';
import { useNow } from '@/src/ui/clock';
import { useI18n } from '@/src/ui/i18n';

/** Keeps the reminders of the reading plans in step with the reading. */
export function PlanSync() {
  const i18n = useI18n();
  const notificationsOn = permissions.use(({ notifications }) => notifications);
  const plans = settings.use(planNoticeKey);
  // Only the next few reminders have a place: when they have passed, later ones move up.
  const hour = useNow((now) => Math.floor(Number(now) / HOUR_MS));
  const key = notificationsOn === null ? null : JSON.stringify([notificationsOn, hour, plans]);
  useSync('plan-notices', key, i18n, () => {
    const input = {
      settings: settings.read(),
      now: new Date(),
      notificationsOn: notificationsOn === true,
      i18n,
      readings: tabReadings(settings.read(), i18n),
    };
    return scheduleNotices('plan', planReminderNotices(input), i18n);
  });
  return null;
}
