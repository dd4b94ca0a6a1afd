import {
  AFTER_IFTAR_ACTIONS,
  AFTER_IFTAR_CATEGORY,
  afterIftarPlanKey,
  afterIftarRecordsKey,
} from '@/core/companion/after-iftar';
import { eidPlanKey } from '@/core/companion/eid';
import { lastTenPlanKey } from '@/core/companion/nights';
import { planAfterIftarNotices, planEidPrayerNotices, planLastTenNotices } from '@/core/companion/notices';
import { todayAt } from '@/core/prayer/civil-date';
import { scheduleNotices } from '@/src/notices/schedule';
import { useSync } from '@/src/notices/use-sync';
import { notices } from '@/src/platform/notices';
import { permissions } from '@/src/state/permissions';
import { person } from '@/src/state/records';
import { settings } from '@/src/state/settings';
import { useView } from '@/src/state/use-view';
import { useI18n } from '@/src/ui/i18n';

const BUTTON_TEXT = { 'fast.ok': 'fast.notice.ok', 'fast.later': 'fast.notice.later' } as const;

/** Keeps the notices of Ramadan and of the Eid prayers in step with the settings and the fasts. */
export function SeasonSync() {
  const notificationsOn = permissions.use(({ notifications }) => notifications);
  const i18n = useI18n();
  const today = useView(todayAt);
  const keyOf = (...inputs: string[]) =>
    notificationsOn === null ? null : JSON.stringify([notificationsOn, today, ...inputs]);
  const input = () => ({
    settings: settings.read(),
    now: new Date(),
    i18n,
    notificationsOn: notificationsOn === true,
    records: person.read(),
  });

  useSync('fast-category', '', i18n, () =>
    notices.setCategory(
      AFTER_IFTAR_CATEGORY,
      AFTER_IFTAR_ACTIONS.map((action) => ({ ...action, label: i18n.t(BUTTON_TEXT[action.id]) })),
    ),
  );
  const fasts = keyOf(settings.use(afterIftarPlanKey), person.use(afterIftarRecordsKey));
  useSync('fast-notices', fasts, i18n, () =>
    scheduleNotices('afterIftar', planAfterIftarNotices(input()), i18n),
  );
  useSync('night-notices', keyOf(settings.use(lastTenPlanKey)), i18n, () =>
    scheduleNotices('lastTen', planLastTenNotices(input()), i18n),
  );
  useSync('eid-notices', keyOf(settings.use(eidPlanKey)), i18n, () =>
    scheduleNotices('eid', planEidPrayerNotices(input()), i18n),
  );
  return null;
}
