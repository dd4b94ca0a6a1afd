import { StyleSheet, View } from 'react-native';
import { translationVoice } from '@/core/content/list';
import type { VoiceMode } from '@/core/document/terms';
import { playlistVoicesFor, RECITED_ONLY_PLAYLISTS } from '@/core/player/playlists';
import { Text } from '@/src/platform/text';
import { Chips } from '@/src/ui/controls/Chips';
import { useI18n } from '@/src/ui/i18n';
import { ShelfHeading } from '@/src/ui/ShelfHeading';
import { text } from '@/src/ui/text-styles';
import { usePackRows } from '../reciters/pack-rows';

type Props = {
  /** The playlist, or "" if it isn't created yet. */
  id: string;
  value: VoiceMode;
  onChange: (voice: VoiceMode) => void;
};

/** Chooses what a playlist plays: the recitation, its translation, or both. */
export function VoiceRow({ id, value, onChange }: Props) {
  const { t } = useI18n();
  const row = usePackRows();
  const translation = translationVoice();
  const missing = value === 'both' && translation && row(translation).downloaded === 0;
  const help = RECITED_ONLY_PLAYLISTS.includes(id) ? 'recitedOnly' : id ? 'sub' : 'new';
  return (
    <View testID="playlist.voice" style={styles.all}>
      <ShelfHeading>{t('settings.quran.voice')}</ShelfHeading>
      <Chips
        label={t('settings.quran.voice')}
        value={value}
        onChange={onChange}
        options={playlistVoicesFor(id).map((value) => ({ value, label: t(`settings.voice.${value}`) }))}
      />
      {missing && (
        <Text style={text.help}>
          {`${t('player.reciter.translation.missing', { voice: translation.voice })}. ${t('player.reciter.translation.alone.note')}`}
        </Text>
      )}
      <Text style={text.fine}>{t(`player.list.voice.${help}`)}</Text>
    </View>
  );
}

const styles = StyleSheet.create({ all: { gap: 10 } });
