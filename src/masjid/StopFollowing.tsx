import { StyleSheet, View } from 'react-native';
import { addedMasjidStatus } from '@/core/masjid/in-force';
import { showDialog } from '@/src/platform/dialog';
import { settings } from '@/src/state/settings';
import { toastUndo } from '@/src/state/toast';
import { Button } from '@/src/ui/controls/Button';
import { useI18n } from '@/src/ui/i18n';
import { leaveMasjid } from './actions';
import { sendAdded } from './submissions';

const UNDO_MS = 8000;

/** Stops following the user's own masjid, or sends it to the directory if that failed before. */
export function StopFollowing({ name }: { name: string }) {
  const { t } = useI18n();
  const unsent = settings.use((now) => addedMasjidStatus(now) === 'unsent');
  const leave = async () => {
    const answer = await showDialog({
      title: t('mtab.none.title'),
      message: t('mtab.none.body', { name }),
      buttons: [
        { answer: 'keep', label: t('mtab.none.keep'), role: 'cancel' },
        { answer: 'leave', label: t('mtab.none.yes'), role: 'destructive' },
      ],
    });
    const undo = answer === 'leave' ? leaveMasjid() : null;
    if (undo) toastUndo(t('mtab.none.done'), undo, UNDO_MS);
  };
  return (
    <View style={styles.part}>
      {unsent && <Button icon="send" label={t('masjid.added.send')} onPress={() => void sendAdded()} />}
      <Button outlined label={t('masjid.useNone')} onPress={leave} />
    </View>
  );
}

const styles = StyleSheet.create({
  part: { gap: 12 },
});
