import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { type QuietSpan, quietFor } from '@/core/adhan/sound';
import { adhanQuietPill, adhanSoundDone, adhanSoundSheet } from '@/core/adhan/sound-view';
import type { QuietRecord } from '@/core/document/records';
import type { AdhanSound } from '@/core/document/terms';
import { withAdhanSound } from '@/core/document/updaters';
import type { FardPrayer } from '@/core/prayer/terms';
import { Text } from '@/src/platform/text';
import { openPermissions, permissions, recheckNotifications, useCanAskAgain } from '@/src/state/permissions';
import { device } from '@/src/state/records';
import { settings } from '@/src/state/settings';
import { useMinute } from '@/src/ui/clock';
import { useI18n } from '@/src/ui/i18n';
import { LiveRegion, LiveText } from '@/src/ui/LiveRegion';
import { Sheet } from '@/src/ui/Sheet';
import { SoundSign } from '@/src/ui/SoundSign';
import { text } from '@/src/ui/text-styles';
import { color, restOfLine } from '@/src/ui/theme';
import { SoundTable } from './SoundTable';

type Props = {
  open?: boolean;
  /** The prayer whose row is marked. */
  initialPrayer?: FardPrayer | null;
  onClose: () => void;
  /** Called once it has left the screen. */
  onGone?: () => void;
};

/** Sets how each prayer's adhan sounds, and silences them for a while. */
export function SoundSheet({ open = true, initialPrayer, onClose, onGone }: Props) {
  const { t } = useI18n();
  return (
    <Sheet open={open} onClose={onClose} onGone={onGone} title={t('sound.title')}>
      <Choices focus={initialPrayer} />
    </Sheet>
  );
}

function Choices({ focus }: { focus?: FardPrayer | null }) {
  const i18n = useI18n();
  const notificationsOn = permissions.use(({ notifications }) => notifications);
  const chosen = settings.use();
  const records = device.use();
  const [canAskAgain, setCanAskAgain] = useCanAskAgain();
  const [message, setMessage] = useState('');
  const now = useMinute();
  const { warning, enabled, quiet, notes, ...table } = adhanSoundSheet({
    settings: chosen,
    device: records,
    now,
    i18n,
    notificationsOn,
    canAskAgain,
    focus,
  });

  const showResult = (saved: boolean, text: string) => setMessage(saved ? text : i18n.t('sound.saveFailed'));
  const choose = (which: FardPrayer | 'all', sound: AdhanSound) =>
    showResult(
      settings.update((before) => withAdhanSound(before, which, sound), { quiet: true }),
      adhanSoundDone(which, sound, chosen, i18n),
    );
  const setQuiet = (record: QuietRecord | null, text: string) =>
    showResult(
      device.update((before) => ({ ...before, quiet: record }), { quiet: true }),
      text,
    );
  const startQuiet = (span: QuietSpan) => {
    const at = new Date();
    const record = quietFor(span, chosen, at);
    if (record) setQuiet(record, adhanQuietPill({ ...records, quiet: record }, at, i18n) ?? '');
  };

  const allow = async (action: 'ask' | 'settings') => {
    if (action === 'settings') return openPermissions();
    if (!(await recheckNotifications({ ask: true }))) setCanAskAgain(false);
  };

  return (
    <View testID="sound-sheet">
      {warning && (
        <LiveRegion alert testID="sound-sheet.warning" style={styles.warning}>
          <Text style={[text.body, styles.warningText]}>{warning.text}</Text>
          <Chip label={warning.label} onPress={() => allow(warning.action)} />
        </LiveRegion>
      )}
      {quiet.on ? (
        <View testID="sound-sheet.quiet-on" style={styles.quietOn}>
          <SoundSign sound="silent" />
          <Text style={[text.smallName, styles.quietText]}>{quiet.text}</Text>
          <Chip label={quiet.undo} onPress={() => setQuiet(null, i18n.t('sound.quiet.undone'))} />
        </View>
      ) : (
        <View>
          <Text style={[text.label, styles.label]}>{quiet.label}</Text>
          <View style={styles.chips}>
            {quiet.options.map(({ span, label, enabled }) => (
              <Chip key={span} label={label} disabled={!enabled} onPress={() => startQuiet(span)} />
            ))}
          </View>
        </View>
      )}
      <SoundTable {...table} enabled={enabled} onChoose={choose} />
      {message !== '' && (
        <LiveText testID="sound-sheet.said" style={[text.body, styles.said]}>
          {message}
        </LiveText>
      )}
      {notes.map((note) => (
        <Text key={note} style={[text.help, styles.note]}>
          {note}
        </Text>
      ))}
    </View>
  );
}

const Chip = ({ label, onPress, disabled }: { label: string; onPress: () => void; disabled?: boolean }) => (
  <Pressable
    role="button"
    aria-disabled={disabled}
    disabled={disabled}
    onPress={onPress}
    hitSlop={{ left: 10, right: 10 }}
    style={({ pressed }) => [styles.chip, disabled && styles.faded, pressed && styles.pressed]}
  >
    <Text style={[text.chip, { color: color.aqua }]}>{label}</Text>
  </Pressable>
);

const styles = StyleSheet.create({
  warning: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: 12,
    marginBottom: 20,
    padding: 14,
    borderRadius: 18,
    borderWidth: 1,
    borderColor: color.silentRoseEdge,
  },
  warningText: { ...restOfLine, flexBasis: 170, color: color.cream },
  label: { marginBottom: 10, color: color.goldLine },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  chip: {
    minHeight: 44,
    justifyContent: 'center',
    paddingVertical: 7,
    paddingHorizontal: 16,
    borderRadius: 22,
    borderWidth: 1,
    borderColor: color.glassEdge,
  },
  faded: { opacity: 0.45 },
  pressed: { opacity: 0.7 },
  quietOn: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  quietText: { flex: 1 },
  said: { marginTop: 14, textAlign: 'center', color: color.aqua },
  note: { marginTop: 14 },
});
