/*
 * Draws the start button for both the ready and the finding screen, busy while the check starts or
 * the engine loads.
 */
import { lessonStyles } from '@/src/hifz/lesson/frame';
import { Button } from '@/src/ui/controls/Button';
import { useI18n } from '@/src/ui/i18n';
import { useListenerModel } from '../model';
import type { Check } from './use-check';

/** Disabled until the listening model is on the phone. */
export function StartButton({ flow, label, onPress }: { flow: Check; label: string; onPress: () => void }) {
  const { t } = useI18n();
  // Replaces the label with the loading text, whichever label the screen gave.
  const loading = flow.engine.use(({ phase }) => phase === 'loading');
  // Any other phase of the model keeps the button disabled.
  const present = useListenerModel().phase === 'present';
  return (
    <Button
      icon="mic"
      label={loading ? t('listen.loading') : label}
      busy={flow.starting || loading}
      disabled={!present}
      onPress={onPress}
      style={lessonStyles.grow}
      testID="check.start"
    />
  );
}
