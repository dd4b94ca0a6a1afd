import { Pressable, ScrollView, StyleSheet, View } from 'react-native';
import { useOpenDialog } from '@/src/platform/dialog';
import type { OpenDialog } from '@/src/platform/dialog.types';
import { Modal } from '@/src/platform/modal';
import { Text } from '@/src/platform/text';
import { text } from './text-styles';
import { color, panel } from './theme';

/** Shows the app's own dialogs where the system has none. Render it once at the root, over everything. */
export function DialogHost() {
  const question = useOpenDialog();
  return question ? <Dialog key={question.title} {...question} /> : null;
}

function Dialog({ title, message, buttons, settle }: OpenDialog) {
  const leave = () => settle(null);
  return (
    <Modal label={title} onBack={leave}>
      <Pressable style={styles.outside} tabIndex={-1} aria-hidden onPress={leave} />
      <View style={styles.panel}>
        <Text role="heading" style={text.title}>
          {title}
        </Text>
        {message && (
          <ScrollView style={styles.body}>
            <Text style={text.lead}>{message}</Text>
          </ScrollView>
        )}
        <View style={styles.buttons}>
          {buttons.map((button) => (
            <Pressable
              key={button.answer}
              role="button"
              onPress={() => settle(button.answer)}
              style={({ pressed }) => [
                styles.button,
                styles[button.role ?? 'act'],
                pressed && styles.pressed,
              ]}
            >
              <Text style={[text.link, styles.label, { color: LABEL[button.role ?? 'act'] }]}>
                {button.label}
              </Text>
            </Pressable>
          ))}
        </View>
      </View>
    </Modal>
  );
}

const LABEL = { act: color.night, cancel: color.cream2, destructive: color.error };

const styles = StyleSheet.create({
  outside: { ...StyleSheet.absoluteFill, cursor: 'auto', backgroundColor: 'rgba(3, 14, 21, 0.72)' },
  panel: {
    ...panel,
    backgroundColor: color.navy,
    margin: 'auto',
    width: '88%',
    maxWidth: 380,
    maxHeight: '92%',
    padding: 24,
    gap: 12,
    boxShadow: '0 24px 60px rgba(0, 0, 0, 0.5)',
  },
  body: { flexGrow: 0 },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: 10, marginTop: 12 },
  button: {
    flexGrow: 1,
    flexBasis: 120,
    minHeight: 48,
    paddingHorizontal: 16,
    paddingVertical: 8,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 24,
    borderWidth: 1,
  },
  act: { backgroundColor: color.gold, borderColor: color.gold },
  cancel: { borderColor: color.glassEdge },
  destructive: { borderColor: color.error },
  pressed: { opacity: 0.7 },
  label: { textAlign: 'center' },
});
