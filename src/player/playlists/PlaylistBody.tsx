import { memo, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { VoiceMode } from '@/core/document/terms';
import { type PartRow, partRows } from '@/core/player/playlist-parts';
import {
  type FoundPlaylist,
  movePlaylistPart,
  playlistVoice,
  withPlaylists,
  withPlaylistVoice,
} from '@/core/player/playlists';
import { partRemoval, playlistRemoval, type Removal } from '@/core/quran-tab/removals';
import { voices } from '@/src/content/voices';
import { announce } from '@/src/platform/announce';
import { Text } from '@/src/platform/text';
import { timeToAct } from '@/src/platform/time-to-act';
import { SurahName } from '@/src/quran/Names';
import { settings } from '@/src/state/settings';
import { toastUndo, UNDO_MS } from '@/src/state/toast';
import { Button } from '@/src/ui/controls/Button';
import { SmallButton } from '@/src/ui/controls/SmallButton';
import { useI18n } from '@/src/ui/i18n';
import { Icon } from '@/src/ui/icons/Icon';
import { ListRow } from '@/src/ui/ListRow';
import { LiveText } from '@/src/ui/LiveRegion';
import { Tap } from '@/src/ui/Tap';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';
import { UndoLine } from '@/src/ui/UndoLine';
import { useSecondTapGuard } from '@/src/ui/use-second-tap-guard';
import { useStableCallbacks } from '@/src/ui/use-stable-callbacks';
import { quran } from '../quran';
import { startPlaylist } from '../start-playlist';
import { VoiceRow } from './VoiceRow';

type Props = {
  list: FoundPlaylist;
  /** Says what the user has just done to the playlist. */
  message: string;
  onMessage: (text: string) => void;
  onClose: () => void;
  /** Gets a message to show once the sheet is closed. */
  onSaid: (text: string) => void;
  onAdd: () => void;
  onRename: () => void;
};

/** The parts of a playlist, with buttons to play, move and remove them. */
export function PlaylistBody({ list, message, onMessage, onClose, onSaid, onAdd, onRename }: Props) {
  const i18n = useI18n();
  const { t } = i18n;
  const { id, name, items, ready } = list;
  const voice = settings.use((now) => playlistVoice(now, id));
  const rows = usePartRows(list);
  const [removed, setRemoved] = useState<(Removal & { text: string; key: number }) | null>(null);
  const guard = useSecondTapGuard([items.length], true);

  const handlers: PartHandlers = useStableCallbacks({
    play: (at) => {
      onClose();
      onSaid(startPlaylist(list, i18n, at));
    },
    move: (from, to) => {
      if (settings.update((now) => withPlaylists(now, (lists) => movePlaylistPart(lists, id, from, to))))
        announce(`${rows[to].number}. ${rows[from].title}`);
    },
    remove: (at) => {
      const removal = partRemoval(settings.read(), id, at);
      if (!removal || !settings.update(removal.apply)) return;
      onMessage('');
      setRemoved({
        ...removal,
        text: t('player.list.partRemoved', { part: rows[at].title }),
        key: Date.now(),
      });
    },
  } satisfies PartHandlers);
  const remove = () => {
    const removal = playlistRemoval(settings.read(), id);
    if (!removal) return;
    onClose();
    if (settings.update(removal.apply))
      toastUndo(t('player.list.deleted'), () => settings.update(removal.undo));
  };
  const chooseVoice = (next: VoiceMode) => {
    if (!settings.update((now) => withPlaylistVoice(now, id, next))) return;
    setRemoved(null);
    onMessage(t('player.list.voice.said', { name, voice: t(`settings.voice.${next}`) }));
  };

  return (
    <View testID="playlist" {...guard} style={styles.all}>
      {ready && (
        <View style={styles.reference}>
          <Text style={text.label}>{t('player.list.reference')}</Text>
          <Text style={text.detail}>{ready.ref}</Text>
        </View>
      )}
      <View style={styles.buttons}>
        {items.length > 0 ? (
          <Button
            testID="playlist.play"
            icon="play"
            label={t('player.list.playAll')}
            onPress={() => handlers.play(0)}
            style={styles.main}
          />
        ) : (
          !ready && (
            <Button icon="plus" label={t('player.list.addSurahs')} onPress={onAdd} style={styles.main} />
          )
        )}
        {!ready && <Button outlined label={t('player.list.delete')} onPress={remove} style={styles.other} />}
      </View>
      <VoiceRow id={id} value={voice} onChange={chooseVoice} />
      {!ready && (
        <View style={styles.buttons}>
          <SmallButton kind="quiet" label={t('player.list.rename')} onPress={onRename} />
          {items.length > 0 && <SmallButton label={t('player.list.addRange')} onPress={onAdd} />}
        </View>
      )}
      {removed && (
        <UndoLine
          key={removed.key}
          testID="playlist.undo"
          text={removed.text}
          ms={timeToAct(UNDO_MS)}
          onUndo={() => settings.update(removed.undo)}
          onGone={() => setRemoved((now) => (now === removed ? null : now))}
        />
      )}
      {message !== '' && <LiveText style={[text.body, { color: color.aqua }]}>{message}</LiveText>}
      <View>
        {rows.map((row, at) => (
          <PlaylistPartRow
            key={row.key}
            row={row}
            at={at}
            last={at === rows.length - 1}
            own={!ready}
            name={name}
            handlers={handlers}
          />
        ))}
        {rows.length === 0 && <Text style={text.help}>{t('player.list.empty')}</Text>}
      </View>
      {ready && <Text style={text.fine}>{t('player.list.footer')}</Text>}
    </View>
  );
}

function usePartRows(list: FoundPlaylist): PartRow[] {
  const i18n = useI18n();
  quran.use(({ pack }) => pack); // another voice may have other surahs on the phone
  const heard = voices.use(() => list.items.map(({ surah }) => surah).filter(quran.hasAudio));
  return useMemo(() => partRows(list, (surah) => heard.includes(surah), i18n), [list, heard, i18n]);
}

type PartHandlers = {
  play: (at: number) => void;
  move: (from: number, to: number) => void;
  remove: (at: number) => void;
};
type PartProps = {
  row: PartRow;
  at: number;
  last: boolean;
  own: boolean;
  name: string;
  handlers: PartHandlers;
};

const PlaylistPartRow = memo(({ row, at, last, own, name, handlers }: PartProps) => {
  const { t } = useI18n();
  const { number, title: part, detail, reference } = row;
  const spoken = [t('player.list.part.play', { name, part }), detail, reference].filter(Boolean).join(', ');
  return (
    <ListRow
      mark={number}
      title={part}
      detail={detail}
      reference={reference}
      accessibilityLabel={spoken}
      onPress={() => handlers.play(at)}
      beside={
        own ? (
          <>
            <PartButton
              icon="chevronUp"
              label={t('player.list.moveUp', { part })}
              disabled={at === 0}
              onPress={() => handlers.move(at, at - 1)}
            />
            <PartButton
              icon="chevronDown"
              label={t('player.list.moveDown', { part })}
              disabled={last}
              onPress={() => handlers.move(at, at + 1)}
            />
            <PartButton
              icon="close"
              label={t('player.list.remove.label', { part, name })}
              onPress={() => handlers.remove(at)}
            />
          </>
        ) : (
          <SurahName decorative surah={row.part.surah} style={styles.surah} />
        )
      }
    />
  );
});

type SmallProps = {
  icon: 'chevronUp' | 'chevronDown' | 'close';
  label: string;
  disabled?: boolean;
  onPress: () => void;
};

const PartButton = ({ icon, label, disabled = false, onPress }: SmallProps) => (
  <Tap
    aria-label={label}
    aria-disabled={disabled}
    disabled={disabled}
    onPress={onPress}
    style={[styles.small, disabled && { opacity: 0.3 }]}
    pressedStyle={{ opacity: 0.6 }}
  >
    <Icon name={icon} size={19} color={icon === 'close' ? color.cream3 : color.aqua} />
  </Tap>
);

const styles = StyleSheet.create({
  all: { gap: 18, paddingBottom: 12 },
  reference: {
    gap: 4,
    padding: 14,
    borderWidth: 1,
    borderRadius: 16,
    borderColor: 'rgba(201, 169, 110, 0.45)',
  },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
  main: { flexGrow: 2, flexBasis: 160, alignSelf: 'auto' },
  other: { flexGrow: 1, flexBasis: 110, alignSelf: 'auto' },
  small: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  surah: { fontSize: 28, lineHeight: 42, color: color.cream },
});
