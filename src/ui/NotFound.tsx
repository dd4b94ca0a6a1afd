import { router } from 'expo-router';
import { useI18n } from './i18n';
import { ScreenMessage } from './ScreenMessage';

/** The screen for an unknown address. */
export function NotFound() {
  const { t } = useI18n();
  return (
    <ScreenMessage
      testID="nowhere"
      words={t('kit.screen.nowhere')}
      label={t('kit.screen.home')}
      onPress={() => router.dismissTo('/')}
    />
  );
}
