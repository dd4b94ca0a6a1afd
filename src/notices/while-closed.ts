import type { I18n } from '@/core/text/i18n';
import { recheckNotifications } from '@/src/state/permissions';
import { person } from '@/src/state/records';
import { settings } from '@/src/state/settings';
import { NOTICE_PLANS, PLANNED_KINDS } from './plans';
import { scheduleNotices } from './schedule';

/** For background tasks: plans again the notices, besides the adhans, that the open app keeps planned by itself. */
export async function planNoticesWhileClosed(i18n: I18n) {
  const notificationsOn = await recheckNotifications();
  const input = { settings: settings.read(), i18n, notificationsOn, records: person.read() };
  await Promise.all(
    PLANNED_KINDS.map((kind) => scheduleNotices(kind, (now) => NOTICE_PLANS[kind]({ ...input, now }), i18n)),
  );
}
