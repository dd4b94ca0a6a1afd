import { exactAlarmsAllowed } from '@/src/platform/exact-alarms';
import { notices } from '@/src/platform/notices';
import { PLAIN_TAP } from '@/src/platform/notices.types';
import { hasOwnModule } from '@/src/platform/phone-audio';
import { device } from '@/src/state/records';
import { stored } from '@/src/state/stored';
import { isAudible, makeScheduler } from './scheduler';

const scheduler = makeScheduler({
  notices,
  device,
  plan: stored('velmo.adhan.plan'),
  called: stored('velmo.adhan.played'),
  exactAlarmsAllowed,
  hasOwnModule,
  now: () => new Date(),
});

notices.whileOpen(isAudible, scheduler.showDropped);

// Android leaves a notice standing when one of its buttons is pressed. No screen has to be open to remove it.
notices.onResponse(({ actionIdentifier, notification }) => {
  if (actionIdentifier !== PLAIN_TAP) notices.dismiss(notification.request.identifier).catch(() => {});
});

/** Every notice of the app is scheduled here. */
export const { scheduleAdhans, scheduleNotices, postQuietNotice, removeOldNotices } = scheduler;
