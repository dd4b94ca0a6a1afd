import { StyleSheet } from 'react-native';
import { modelNote } from '@/core/listening/model';
import { Button } from '@/src/ui/controls/Button';
import { Glass } from '@/src/ui/Glass';
import { useI18n } from '@/src/ui/i18n';
import { LiveText } from '@/src/ui/LiveRegion';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';
import { getModel, useListenerModel } from './model';

/** Offers to download the listening model. Renders nothing if it is on the phone. */
export function ModelCard() {
  const i18n = useI18n();
  const model = useListenerModel();
  const note = modelNote(model, i18n);
  if (!note) return null;
  return (
    <Glass strip style={styles.card} testID="listening.model">
      <LiveText
        {...(model.phase === 'downloading' && model.received > 0 && SILENT)}
        style={[text.body, note.failed && { color: color.error }]}
      >
        {note.text}
      </LiveText>
      {note.button && <Button outlined label={note.button} onPress={getModel} testID="listening.model.get" />}
    </Glass>
  );
}

/** Lets screen readers say that the download begins, but not each of its megabytes. */
const SILENT = { accessibilityLiveRegion: 'none' } as const;

const styles = StyleSheet.create({ card: { padding: 18, gap: 14 } });
