import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { TextKey } from '@/core/text/en';
import { showDialog } from '@/src/platform/dialog';
import { Text } from '@/src/platform/text';
import { Button } from '@/src/ui/controls/Button';
import { SmallButton } from '@/src/ui/controls/SmallButton';
import { Glass } from '@/src/ui/Glass';
import { useI18n } from '@/src/ui/i18n';
import { Icon } from '@/src/ui/icons/Icon';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';
import { Note } from './parts';
import { dropDraftPhoto, type PhotoPick, pickTimetablePhoto } from './photo';

const PROBLEMS: Record<Exclude<PhotoPick['kind'], 'picked' | 'cancelled'>, TextKey> = {
  denied: 'masjidAdd.photo.denied',
  'too-large': 'masjidAdd.photo.tooLarge',
  failed: 'masjidAdd.photo.failed',
};

type Photo = { bytes: number } | null;

/** The photo of a timetable on the wall, for the people who review the masjid. */
export function PhotoField({ photo, onPhoto }: { photo: Photo; onPhoto: (photo: Photo) => void }) {
  const { t, bytes } = useI18n();
  const [busy, setBusy] = useState(false);
  const [problem, setProblem] = useState<TextKey | null>(null);

  const add = async () => {
    const source = await showDialog({
      title: t('masjidAdd.photo'),
      buttons: [
        { answer: 'camera', label: t('masjidAdd.photo.camera') },
        { answer: 'library', label: t('masjidAdd.photo.library') },
        { answer: 'cancel', label: t('masjid.cancel'), role: 'cancel' },
      ],
    });
    if (!source || source === 'cancel') return;
    setBusy(true);
    setProblem(null);
    const pick = await pickTimetablePhoto(source);
    setBusy(false);
    if (pick.kind === 'picked') onPhoto({ bytes: pick.bytes });
    else if (pick.kind !== 'cancelled') setProblem(PROBLEMS[pick.kind]);
  };
  return (
    <>
      {photo ? (
        <Glass strip style={styles.added}>
          <Icon name="camera" size={20} color={color.aqua} />
          <Text style={[text.body, styles.grow]}>
            {t('masjidAdd.photo.added', { size: bytes(photo.bytes) })}
          </Text>
          <SmallButton
            kind="quiet"
            icon="trash"
            label={t('masjidAdd.photo.remove')}
            onPress={() => {
              dropDraftPhoto();
              onPhoto(null);
            }}
          />
        </Glass>
      ) : (
        <Button outlined icon="camera" label={t('masjidAdd.photo')} busy={busy} onPress={add} />
      )}
      <View>
        <Note bad={problem !== null}>{t(problem ?? 'masjidAdd.photo.note')}</Note>
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  added: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 12, padding: 14 },
  grow: { flex: 1, minWidth: 160 },
});
