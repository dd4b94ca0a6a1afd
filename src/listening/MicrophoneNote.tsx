import { Pressable } from 'react-native';
import type { TextKey } from '@/core/text/en';
import { Text } from '@/src/platform/text';
import { openPermissions } from '@/src/state/permissions';
import { useI18n } from '@/src/ui/i18n';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';

/** Says that the microphone is denied. A tap opens the phone's settings. */
export function MicrophoneNote({ say = 'listen.micDenied' }: { say?: TextKey }) {
  const { t } = useI18n();
  return (
    <Pressable role="button" hitSlop={8} onPress={openPermissions} testID="listening.denied">
      <Text style={[text.body, { color: color.error }]}>{t(say)}</Text>
    </Pressable>
  );
}
