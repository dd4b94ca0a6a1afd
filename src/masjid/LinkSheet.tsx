import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { MASJID_URL_MAX } from '@/core/document/masjid-terms';
import { readFailedText } from '@/core/masjid/source-line';
import { hostOf, normalizeMasjidUrl } from '@/core/masjid/web-address';
import { toast } from '@/src/state/toast';
import { Button } from '@/src/ui/controls/Button';
import { TextField } from '@/src/ui/controls/TextField';
import { useI18n } from '@/src/ui/i18n';
import { Sheet } from '@/src/ui/Sheet';
import { followLink } from './actions';
import { Note } from './parts';

/** Follows a masjid by the address of its website. */
export function LinkSheet({ open, onClose }: { open: boolean; onClose: () => void }) {
  const i18n = useI18n();
  const { t } = i18n;
  const [typed, setTyped] = useState('');
  const [note, setNote] = useState('');
  const [busy, setBusy] = useState(false);
  /** Lets an answer be ignored that comes after the sheet was closed. */
  const timesClosed = useRef(0);

  const close = () => {
    timesClosed.current += 1;
    setBusy(false);
    setNote('');
    onClose();
  };
  const read = async () => {
    const url = normalizeMasjidUrl(typed);
    if (!url) return setNote(t('settings.masjid.link.badUrl'));
    setBusy(true);
    setNote(t('masjid.reading'));
    const mine = timesClosed.current;
    const followed = await followLink(url, () => timesClosed.current === mine);
    if (timesClosed.current !== mine) return;
    setBusy(false);
    if (followed && 'error' in followed) return setNote(readFailedText(followed.error, i18n));
    close();
    if (!followed) return;
    setTyped('');
    toast(t('masjid.picked', { name: followed.name || hostOf(url) }));
  };
  return (
    <Sheet open={open} onClose={close} title={t('mtab.link.title')} subtitle={t('mtab.link.help')}>
      <View style={styles.body}>
        <TextField
          icon="globe"
          label={t('mtab.link.title')}
          placeholder={t('mtab.link.placeholder')}
          value={typed}
          onChangeText={setTyped}
          onSubmitEditing={read}
          maxLength={MASJID_URL_MAX}
          inputMode="url"
          autoCapitalize="none"
          autoCorrect={false}
          returnKeyType="go"
        />
        {note !== '' && <Note>{note}</Note>}
        <Button label={t('mtab.link.read')} busy={busy} onPress={read} />
      </View>
    </Sheet>
  );
}

const styles = StyleSheet.create({ body: { gap: 14, padding: 4 } });
