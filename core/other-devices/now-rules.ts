import type { Settings } from '@/core/document/document';
import { homeDay } from '@/core/home/day';
import type { PrayerContext } from '@/core/prayer/context';

/** The current prayer by two rules: until its shown time ends, and on the home until the next one begins. */
export const homeNowRules = (context: PrayerContext, settings: Settings) => ({
  display: context.current?.prayer ?? null,
  home: homeDay(context, settings).cur,
});
