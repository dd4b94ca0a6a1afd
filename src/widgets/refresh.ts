import { isFastPaused } from '@/core/companion/fast-records';
import { log } from '@/core/document/log';
import { curatedVerses } from '@/core/quran/verses';
import { ayahWidget } from '@/core/widgets/ayah';
import { planCountdowns } from '@/core/widgets/countdowns';
import { nextRedraw, prayerWidget } from '@/core/widgets/prayer';
import { tasbihWidget, withWidgetTap } from '@/core/widgets/tasbih';
import { CHANNEL } from '@/src/notices/channels';
import { removeOldNotices, scheduleAdhans } from '@/src/notices/schedule';
import { countdowns } from '@/src/platform/countdowns';
import { hasOwnModule } from '@/src/platform/phone-audio';
import { widgets } from '@/src/platform/widgets';
import type { DrawWidget } from '@/src/platform/widgets.types';
import { quranText } from '@/src/quran/text';
import { recheckNotifications } from '@/src/state/permissions';
import { device, person } from '@/src/state/records';
import { settings } from '@/src/state/settings';
import { phoneTexts } from '@/src/state/texts';
import { makeCountdownScheduler } from './countdown-scheduler';
import { AyahDrawing, PrayerDrawing, TasbihDrawing } from './drawings';

// The widgets and the countdowns, which the phone shows outside of the app. They are made from the settings each time,
// so that they stay right while nobody opens the app.

const draw: DrawWidget = (name, size) => {
  const [now, chosen, i18n] = [new Date(), settings.read(), phoneTexts()];
  const next = nextRedraw(now, chosen);
  if (next) widgets.redrawAt(next);
  switch (name) {
    case 'Prayers':
      return PrayerDrawing({
        view: prayerWidget(now, chosen, i18n, isFastPaused(now, chosen, person.read())),
        size,
      });
    case 'Ayah': {
      const sources = { verses: curatedVerses(), text: quranText };
      return AyahDrawing({ view: ayahWidget(now, chosen, i18n, sources), size });
    }
    case 'Tasbih':
      return TasbihDrawing({ view: tasbihWidget(now, chosen, device.read(), i18n), size });
  }
};

export const redrawWidgets = () => widgets.redraw(draw).catch((error) => log('widgets-redraw-failed', error));

const scheduleCountdowns = makeCountdownScheduler(countdowns, Date.now);

export async function syncCountdowns() {
  const i18n = phoneTexts();
  const notificationsOn = await recheckNotifications();
  const input = { settings: settings.read(), now: new Date(), i18n, notificationsOn, records: person.read() };
  await scheduleCountdowns(planCountdowns(input), {
    id: CHANNEL.gentle.id,
    name: i18n.t(CHANNEL.gentle.name),
  });
}

/** For background tasks: updates everything that the phone shows by itself. */
export async function refreshOutsideApp() {
  await Promise.all([redrawWidgets(), syncCountdowns(), removeOldNotices()]);
}

/** Plans the adhans of the coming week, so that they go on if nobody opens the app. */
async function planAdhans() {
  // Without the module, an adhan that was swiped away while the app started counts as missed, and would sound again.
  if (!hasOwnModule) return;
  const chosen = settings.read();
  // Settings that couldn't be read look like those of a new user.
  if (chosen.setupComplete) await scheduleAdhans(chosen, phoneTexts());
}

// The phone may start the app for one of these alone, so they are registered as soon as the code is loaded.
widgets.serve(draw, ({ window }) => {
  device.update((records) => withWidgetTap(records, window, new Date(), settings.read()), { quiet: true });
});
countdowns.whenShown(async () => {
  await Promise.all([refreshOutsideApp(), planAdhans().catch((error) => log('adhan-notices', error))]);
});
