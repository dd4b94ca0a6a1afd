import { useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { PLAYLIST_NAME_MAX } from '@/core/document/terms';
import { type FoundPlaylist, findPlaylist, renamePlaylist, withPlaylists } from '@/core/player/playlists';
import { rangeOpening, rangePart, withTyped } from '@/core/player/range';
import { partLabel } from '@/core/player/texts';
import { SurahPicker } from '@/src/quran/SurahPicker';
import { settings } from '@/src/state/settings';
import { Button } from '@/src/ui/controls/Button';
import { TextField } from '@/src/ui/controls/TextField';
import { useI18n } from '@/src/ui/i18n';
import { Sheet } from '@/src/ui/Sheet';
import { addPart } from './add-part';
import { PlaylistBody } from './PlaylistBody';
import { RangeBody, type RangeState } from './RangeBody';

type Props = {
  /** The playlist; null closes the sheet. */
  id: string | null;
  /** Opens with the choice of a surah to add. */
  adding?: boolean;
  onClose: () => void;
  onSaid: (text: string) => void;
};

/** Shows a playlist. The user can play it from any part on, and change it if it is the user's own. */
export function PlaylistSheet({ id, ...props }: Props) {
  const found = settings.use(({ quran }) => findPlaylist(id, quran.playlists));
  // Keeps showing the last playlist while the sheet closes, even if it was deleted.
  const [last, setLast] = useState(found);
  if (found && found !== last) setLast(found);
  const list = found ?? last;
  return list && <OpenPlaylist key={list.id} list={list} open={found !== null} {...props} />;
}

type PlaylistView = { is: 'list' | 'rename' | 'surah' } | ({ is: 'range' } & RangeState);
type OpenPlaylistProps = Omit<Props, 'id'> & { list: FoundPlaylist; open: boolean };

function OpenPlaylist({ list, open, adding = false, onClose, onSaid }: OpenPlaylistProps) {
  const i18n = useI18n();
  const { t } = i18n;
  const { height } = useWindowDimensions();
  const [view, setView] = useState<PlaylistView>({ is: adding ? 'surah' : 'list' });
  const [message, setSaid] = useState('');
  const { id, name, ready } = list;
  const toList = () => setView({ is: 'list' });
  const sheet = {
    open,
    page: view.is,
    onClose,
    onGone: () => {
      toList();
      setSaid('');
    },
  };

  if (view.is === 'rename') {
    return (
      <Sheet {...sheet} title={t('player.list.rename.title')}>
        <Rename
          name={name}
          onDone={(next) => {
            if (settings.update((now) => withPlaylists(now, (lists) => renamePlaylist(lists, id, next))))
              toList();
          }}
        />
      </Sheet>
    );
  }
  if (view.is === 'surah') {
    return (
      <Sheet
        {...sheet}
        scroll={false}
        title={t('player.list.range.title', { name })}
        subtitle={t('player.list.range.sub')}
      >
        <View style={{ height: pickerHeight(height) }}>
          <SurahPicker
            pad={0}
            onPick={(surah, ayah) =>
              setView({ is: 'range', choice: rangeOpening(surah, ayah), typing: null })
            }
          />
        </View>
      </Sheet>
    );
  }
  if (view.is === 'range') {
    const part = rangePart(withTyped(view.choice, view.typing));
    const add = () => {
      setSaid(addPart(list, part, i18n).message);
      toList();
    };
    return (
      <Sheet
        {...sheet}
        kicker={t('player.list.range.title', { name })}
        footer={
          <Button
            testID="range.add"
            icon="plus"
            label={t('player.list.range.add', { part: partLabel(part, i18n) })}
            onPress={add}
          />
        }
      >
        <RangeBody
          choice={view.choice}
          typing={view.typing}
          onChange={(next) => setView({ is: 'range', ...next })}
          onOther={() => setView({ is: 'surah' })}
        />
      </Sheet>
    );
  }
  return (
    <Sheet {...sheet} title={name} subtitle={ready ? ready.note : t('player.list.own.sub')}>
      <PlaylistBody
        list={list}
        message={message}
        onMessage={setSaid}
        onClose={onClose}
        onSaid={onSaid}
        onAdd={() => setView({ is: 'surah' })}
        onRename={() => setView({ is: 'rename' })}
      />
    </Sheet>
  );
}

function Rename({ name, onDone }: { name: string; onDone: (name: string) => void }) {
  const { t } = useI18n();
  const [typed, setTyped] = useState(name);
  return (
    <View style={styles.rename}>
      <TextField
        autoFocus
        testID="playlist.name"
        label={t('player.list.new.name')}
        value={typed}
        onChangeText={setTyped}
        onSubmitEditing={() => onDone(typed)}
        maxLength={PLAYLIST_NAME_MAX}
        autoCorrect={false}
        returnKeyType="done"
      />
      <Button label={t('player.list.rename.save')} onPress={() => onDone(typed)} />
    </View>
  );
}

/** The height that is left for the surahs below the sheet's header. */
const pickerHeight = (window: number) => Math.min(440, Math.max(160, Math.round(window * 0.86) - 150));

const styles = StyleSheet.create({
  rename: { gap: 14, paddingBottom: 8 },
});
