import { router } from 'expo-router';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { whyText } from '@/core/player/for-now';
import { READY_PLAYLISTS } from '@/core/player/playlists';
import { playlistSize } from '@/core/player/texts';
import { useFontScale } from '@/src/platform/font-scale';
import { Text } from '@/src/platform/text';
import { onPlaylistRequest, takePlaylistRequest } from '@/src/player/playlist-request';
import { NewPlaylistSheet } from '@/src/player/playlists/NewPlaylistSheet';
import { PlaylistSheet } from '@/src/player/playlists/PlaylistSheet';
import { ReciterRows, ReciterSheet } from '@/src/player/ReciterSheet';
import { startPlaylist } from '@/src/player/start-playlist';
import { useForNow } from '@/src/player/use-for-now';
import { settings } from '@/src/state/settings';
import { toast } from '@/src/state/toast';
import { useI18n } from '@/src/ui/i18n';
import { Icon } from '@/src/ui/icons/Icon';
import { ListRow } from '@/src/ui/ListRow';
import { useLayout } from '@/src/ui/layout';
import { PAGE_WIDTH } from '@/src/ui/page';
import { ShelfHeading } from '@/src/ui/ShelfHeading';
import { Tap } from '@/src/ui/Tap';
import { text } from '@/src/ui/text-styles';
import { color, radius } from '@/src/ui/theme';
import { ContinueListeningCard } from './ContinueListeningCard';
import { PlaylistCard } from './PlaylistCard';
import { SkippedSurahsCard } from './SkippedSurahsCard';
import { tabStyles } from './styles';

/** The side for listening: the last recitation, the app's and the user's playlists, and the reciters. */
export function ListenSide() {
  const i18n = useI18n();
  const { t } = i18n;
  const { kind, wide } = useLayout();
  const { now, list: forNow } = useForNow();
  const own = settings.use(({ quran }) => quran.playlists);
  const [opened, setOpened] = useState<{ id: string; adding?: boolean } | null>(null);
  const [making, setMaking] = useState(false);
  const [reciters, setReciters] = useState(false);

  // Other screens can ask for a playlist before this side is mounted.
  useEffect(() => {
    const take = () => {
      const id = takePlaylistRequest();
      if (id) setOpened({ id });
    };
    take();
    return onPlaylistRequest(take);
  }, []);

  const play = (list: { id: string; name: string }) => toast(startPlaylist(list, i18n));
  const cards = READY_PLAYLISTS.filter((list) => list !== forNow);
  const most = wide ? 5 : kind === 'tablet' ? 3 : 2;
  const columns = useFontScale() < 1.5 ? most : Math.ceil(most / 2);
  const narrow = kind === 'tablet' && { maxWidth: PAGE_WIDTH };
  return (
    <View testID="listen" style={styles.all}>
      <View style={wide ? styles.beside : styles.all}>
        <ContinueListeningCard onReciter={() => setReciters(true)} style={wide && styles.half} />
        <View style={[styles.shelf, wide && styles.half]}>
          <ShelfHeading>{t('player.listen.now', { why: whyText(now.why, i18n) })}</ShelfHeading>
          <PlaylistCard
            big
            list={forNow}
            onOpen={() => setOpened({ id: forNow.id })}
            onPlay={() => play(forNow)}
            style={styles.grows}
          />
        </View>
      </View>
      <SkippedSurahsCard />

      <View style={styles.shelf}>
        <ShelfHeading>{t('player.listen.ready')}</ShelfHeading>
        <View testID="listen.grid" style={styles.grid}>
          {cards.map((list, at) => (
            <PlaylistCard
              key={list.id}
              list={list}
              onOpen={() => setOpened({ id: list.id })}
              onPlay={() => play(list)}
              style={cellOf(columns, columns === 2 && at === cards.length - 1 && at % 2 === 0)}
            />
          ))}
        </View>
      </View>

      <View style={wide ? styles.beside : styles.all}>
        <View style={[styles.shelf, narrow, wide && styles.half]}>
          <ShelfHeading>{t('player.listen.yours')}</ShelfHeading>
          <View>
            {own.map((list) => {
              const size = playlistSize(list.items, i18n);
              const empty = list.items.length === 0;
              return (
                <ListRow
                  key={list.id}
                  mark={{ icon: 'lines' }}
                  title={list.name}
                  detail={size}
                  accessibilityLabel={`${t('player.listen.open', { name: list.name })}. ${size}`}
                  onPress={() => setOpened({ id: list.id })}
                  beside={
                    <Tap
                      aria-label={t('player.listen.play', { name: list.name })}
                      aria-disabled={empty}
                      disabled={empty}
                      onPress={() => play(list)}
                      style={[styles.play, empty && { opacity: 0.35 }]}
                      pressedStyle={tabStyles.pressed}
                    >
                      <Icon name="play" size={16} color={color.aqua} />
                    </Tap>
                  }
                />
              );
            })}
          </View>
          <Tap
            testID="listen.new"
            aria-label={`${t('player.listen.new')}. ${t('player.listen.new.sub')}`}
            onPress={() => setMaking(true)}
            style={styles.new}
            pressedStyle={tabStyles.pressed}
          >
            <Icon name="plus" size={22} color={color.aqua} />
            <View style={styles.grows}>
              <Text style={text.name}>{t('player.listen.new')}</Text>
              <Text style={text.help}>{t('player.listen.new.sub')}</Text>
            </View>
          </Tap>
        </View>

        <View style={[styles.shelf, narrow, wide && styles.half]}>
          <ShelfHeading>{t('player.listen.reciters')}</ShelfHeading>
          <View>
            <ReciterRows />
            <ListRow
              mark={{ icon: 'download' }}
              title={t('downloads.open')}
              detail={t('downloads.open.sub')}
              onPress={() => router.push('/downloads')}
            />
          </View>
        </View>
      </View>

      <PlaylistSheet
        id={opened?.id ?? null}
        adding={opened?.adding}
        onClose={() => setOpened(null)}
        onSaid={toast}
      />
      <NewPlaylistSheet
        open={making}
        onClose={() => setMaking(false)}
        onCreated={({ id }) => setOpened({ id, adding: true })}
      />
      <ReciterSheet open={reciters} onClose={() => setReciters(false)} />
    </View>
  );
}

const GAP = 10;

/** A little less than an even share, so that the gaps fit in; the cards grow into the rest. */
const cellOf = (columns: number, whole: boolean) => ({
  flexGrow: 1,
  flexBasis: whole ? ('100%' as const) : (`${Math.floor(100 / columns) - 3}%` as const),
});

const styles = StyleSheet.create({
  all: { gap: 24 },
  beside: { flexDirection: 'row', gap: 24 },
  half: { flex: 1 },
  shelf: { gap: 12 },
  grows: { flexGrow: 1, flexShrink: 1 },
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: GAP },
  play: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderRadius: 22,
    borderColor: color.aqua,
  },
  new: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    padding: 16,
    borderWidth: 1,
    borderStyle: 'dashed',
    borderRadius: radius.strip,
    borderColor: color.aqua,
  },
});
