import { createI18n, type I18n } from '@/core/text/i18n';
import { textsWithoutHttps } from '@/src/platform/texts-without-https';
import { phoneZone, readPhoneHour12 } from './phone-clock';

// The app's texts for code outside of components, which use `useI18n`.

/** For texts without times. */
export const { t } = createI18n('en-US', textsWithoutHttps);

/** Uses the phone's current time format and zone. */
export function phoneTexts(): I18n {
  phoneZone(); // the phone's zone may have changed since the code was loaded
  return createI18n('en-US', textsWithoutHttps, { hour12: readPhoneHour12() });
}
