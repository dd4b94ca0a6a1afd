import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import type { ReadyPlaylist } from '@/core/player/playlists';
import { playlistSize } from '@/core/player/texts';
import { Text } from '@/src/platform/text';
import { blessed } from '@/src/ui/blessed';
import { Gradient, type GradientSpec } from '@/src/ui/Gradient';
import { useI18n } from '@/src/ui/i18n';
import { Icon } from '@/src/ui/icons/Icon';
import { Tap } from '@/src/ui/Tap';
import { text } from '@/src/ui/text-styles';
import { color, font, radius, tabular } from '@/src/ui/theme';

type Props = {
  list: ReadyPlaylist;
  /** The playlist for now, with its note. */
  big?: boolean;
  onOpen: () => void;
  onPlay: () => void;
  style?: StyleProp<ViewStyle>;
};

const tone = (from: string, to: string, edge: string) => ({
  edge,
  small: { linear: 142, stops: [[0, from], [0.6, to]] } satisfies GradientSpec as GradientSpec, // biome-ignore format: one look a line
  big: { linear: 129, stops: [[0, from], [0.54, to]] } satisfies GradientSpec as GradientSpec, // biome-ignore format: one look a line
});

const TONES = {
  night: tone('#1d2a5c', '#0a1830', 'rgba(140, 184, 238, 0.4)'),
  aqua: tone('#14505c', '#0a2433', 'rgba(111, 224, 239, 0.4)'),
  green: tone('#1f4f3c', '#0a2433', 'rgba(134, 209, 164, 0.4)'),
  gold: tone('#5a4426', '#1c2a33', 'rgba(245, 194, 124, 0.45)'),
};

/** A playlist that comes with the app. */
export function PlaylistCard({ list, big = false, onOpen, onPlay, style }: Props) {
  const i18n = useI18n();
  const { t } = i18n;
  const { name, ref, note, arabic } = list;
  const look = TONES[list.tone];
  const size = playlistSize(list.items, i18n);
  return (
    <View testID={`playlist.${list.id}`} style={[styles.card, { borderColor: look.edge }, style]}>
      <Gradient spec={big ? look.big : look.small} style={StyleSheet.absoluteFill} />
      <Tap
        aria-label={[t('player.listen.open', { name }), size, ref].join('. ')}
        onPress={onOpen}
        style={[styles.open, big && styles.bigOpen]}
        pressedStyle={{ opacity: 0.9 }}
      >
        <Text aria-hidden numberOfLines={1} style={[styles.arabic, big && styles.bigArabic]}>
          {arabic}
        </Text>
        <Text numberOfLines={2} style={big ? text.title : text.cardTitle}>
          {name}
        </Text>
        {big && <Text style={text.body}>{blessed(note)}</Text>}
        <Text style={[text.fine, tabular]}>{size}</Text>
        <Text style={[text.fine, tabular, { color: color.gold }]}>{ref}</Text>
      </Tap>
      <Tap
        aria-label={t('player.listen.play', { name })}
        hitSlop={8}
        onPress={onPlay}
        style={[styles.play, big && styles.bigPlay]}
        pressedStyle={{ opacity: 0.7 }}
      >
        <Icon name="play" size={big ? 20 : 16} color={color.night} />
      </Tap>
    </View>
  );
}

const styles = StyleSheet.create({
  card: { minHeight: 150, overflow: 'hidden', borderWidth: 1, borderRadius: radius.strip },
  open: { flex: 1, gap: 2, padding: 14, paddingTop: 8 },
  bigOpen: { paddingEnd: 78, paddingStart: 18, paddingBottom: 18 },
  arabic: {
    alignSelf: 'flex-start',
    marginEnd: 46,
    marginBottom: 'auto',
    fontFamily: font.arabic,
    fontSize: 21,
    lineHeight: 40,
    writingDirection: 'rtl',
    color: color.cream,
    opacity: 0.45,
  },
  bigArabic: { marginEnd: 0, fontSize: 24 },
  play: {
    position: 'absolute',
    top: 8,
    right: 8,
    width: 44,
    height: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: color.aqua,
  },
  bigPlay: { top: '50%', right: 18, width: 46, height: 46, marginTop: -23, borderRadius: 23 },
});
