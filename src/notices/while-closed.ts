import { planAfterIftarNotices, planEidPrayerNotices, planLastTenNotices } from '@/core/companion/notices';
import { planReminderNotices } from '@/core/plans/reminders';
import { tabReadings } from '@/core/quran-tab/readings';
import type { I18n } from '@/core/text/i18n';
import { recheckNotifications } from '@/src/state/permissions';
import { person } from '@/src/state/records';
import { settings } from '@/src/state/settings';
import { scheduleNotices } from './schedule';

/** For background tasks: plans again the notices, besides the adhans, that the screens keep planned while they are open. */
export async function planNoticesWhileClosed(i18n: I18n) {
  const notificationsOn = await recheckNotifications();
  const input = { settings: settings.read(), now: new Date(), i18n, notificationsOn, records: person.read() };
  const readings = tabReadings(input.settings, i18n);
  await Promise.all([
    scheduleNotices('afterIftar', planAfterIftarNotices(input), i18n),
    scheduleNotices('lastTen', planLastTenNotices(input), i18n),
    scheduleNotices('eid', planEidPrayerNotices(input), i18n),
    scheduleNotices('plan', planReminderNotices({ ...input, readings }), i18n),
  ]);
}
