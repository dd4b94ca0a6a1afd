import { exactAlarmsAllowed } from '@/src/platform/exact-alarms';
import { notices } from '@/src/platform/notices';
import { device } from '@/src/state/records';
import { stored } from '@/src/state/stored';
import { isAudible, makeScheduler } from './scheduler';

const scheduler = makeScheduler({
  notices,
  device,
  plan: stored('velmo.adhan.plan'),
  called: stored('velmo.adhan.played'),
  exactAlarmsAllowed,
  now: () => new Date(),
});

notices.whileOpen(isAudible, scheduler.showDropped);

/** Every notice of the app is scheduled here. */
export const { scheduleAdhans, scheduleNotices, postQuietNotice } = scheduler;
