import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { Settings } from '@/core/document/document';
import type { PlaylistPart } from '@/core/document/reading';
import { OWN_PLAYLISTS_MAX, PLAYLIST_NAME_MAX } from '@/core/document/terms';
import { createPlaylist, withPlaylists, withPlaylistVoice } from '@/core/player/playlists';
import { settings } from '@/src/state/settings';
import { Button } from '@/src/ui/controls/Button';
import { SmallButton } from '@/src/ui/controls/SmallButton';
import { TextField } from '@/src/ui/controls/TextField';
import { useI18n } from '@/src/ui/i18n';
import { LiveText } from '@/src/ui/LiveRegion';
import { Sheet } from '@/src/ui/Sheet';
import { SheetFooter } from '@/src/ui/SheetFooter';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';
import { VoiceRow } from './VoiceRow';

type Props = {
  open: boolean;
  onClose: () => void;
  /** The first part of the new playlist. */
  first?: PlaylistPart;
  onCreated: (list: { id: string; name: string }) => void;
};

export function NewPlaylistSheet({ open, onClose, ...form }: Props) {
  const { t } = useI18n();
  return (
    <Sheet
      open={open}
      onClose={onClose}
      title={t('player.list.new.title')}
      subtitle={t('player.list.new.sub')}
    >
      <Form onClose={onClose} {...form} />
    </Sheet>
  );
}

const SUGGESTIONS = [1, 2, 3, 4] as const;

function Form({ onClose, first, onCreated }: Omit<Props, 'open'>) {
  const { t, number } = useI18n();
  const [name, setName] = useState('');
  const [problem, setProblem] = useState('');
  const [voice, setVoice] = useState(() => settings.read().quran.player.voice);
  const rename = (next: string) => {
    setName(next);
    setProblem('');
  };

  const create = () => {
    const { playlists } = settings.read().quran;
    if (!name.trim()) return setProblem(t('player.list.new.needName'));
    if (playlists.length >= OWN_PLAYLISTS_MAX)
      return setProblem(t('player.list.new.full', { n: number(OWN_PLAYLISTS_MAX) }));
    const made = createPlaylist(playlists, name, Date.now(), first);
    if (!made) return setProblem(t('player.list.new.needName'));
    const change = (now: Settings) =>
      withPlaylistVoice(
        withPlaylists(now, () => made.lists),
        made.id,
        voice,
      );
    if (!settings.update(change, { quiet: true })) return setProblem(t('settings.saveFailed.phone'));
    onClose();
    onCreated({ id: made.id, name: made.lists[made.lists.length - 1].name });
  };
  return (
    <View style={styles.form}>
      <View>
        <TextField
          testID="playlist.name"
          label={t('player.list.new.name')}
          placeholder={t('player.list.new.placeholder')}
          value={name}
          onChangeText={rename}
          onSubmitEditing={create}
          maxLength={PLAYLIST_NAME_MAX}
          autoCorrect={false}
          returnKeyType="done"
          invalid={problem !== ''}
        />
        <LiveText style={[text.help, styles.problem]}>{problem}</LiveText>
      </View>
      <View style={styles.suggestions}>
        {SUGGESTIONS.map((at) => {
          const words = t(`player.list.new.suggest.${at}`);
          return <SmallButton key={at} kind="quiet" label={words} onPress={() => rename(words)} />;
        })}
      </View>
      <VoiceRow id="" value={voice} onChange={setVoice} />
      <SheetFooter>
        <Button testID="playlist.create" label={t('player.list.new.create')} onPress={create} />
      </SheetFooter>
    </View>
  );
}

const styles = StyleSheet.create({
  form: { gap: 16 },
  problem: { marginTop: 4, minHeight: 20, color: color.error },
  suggestions: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, marginTop: -12 },
});
