import { isHeard, makeScheduler } from '@/src/notices/scheduler';
import { exactAlarmsAllowed } from '@/src/platform/exact-alarms';
import { sqliteStore } from '@/src/platform/key-value';
import { notices } from '@/src/platform/notices';

notices.whileOpen(isHeard);

/** All that the app ever tells by a notice goes through here. */
export const { scheduleAdhans, scheduleNotices, postQuietNotice } = makeScheduler({
  notices,
  store: sqliteStore,
  exactAlarmsAllowed,
  now: () => new Date(),
});
