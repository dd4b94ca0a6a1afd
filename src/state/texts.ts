import { createI18n, type I18n } from '@/core/text/i18n';
import { phoneZone, readPhoneHour12 } from './phone-clock';

// The app's texts for work without a screen; screens have `useI18n`.

/** For words alone, which are the same on every clock. */
export const { t } = createI18n();

/** In the phone's clock and zone, as both are at this moment. */
export function phoneTexts(): I18n {
  phoneZone(); // the phone may have travelled since the code was loaded
  return createI18n('en-US', undefined, { hour12: readPhoneHour12() });
}
