import { router, useSegments } from 'expo-router';
import { useRef } from 'react';
import { ActivityIndicator, Pressable, StyleSheet, View, type ViewStyle } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { quranPacks } from '@/core/content/list';
import { log } from '@/core/document/log';
import { clamp } from '@/core/numbers';
import { surahName } from '@/core/player/texts';
import { miniPlayerOnStack, routeOfSegments, STACK_MINI_GAP } from '@/core/shell/mini-player';
import { type MiniView, miniView } from '@/core/shell/mini-view';
import {
  CAPSULE_TOP,
  MINI_PLAYER_GAP,
  MINI_PLAYER_HEIGHT,
  miniBesideBox,
  miniBesideSlim,
} from '@/core/shell/tabs';
import { sendResultText } from '@/core/tv/texts';
import { voices } from '@/src/content/voices';
import { FitText } from '@/src/platform/fit-text';
import { useFontScale } from '@/src/platform/font-scale';
import { Text } from '@/src/platform/text';
import { useBarsBeside, useMiniPlayerVisible, useRowEdges, useStackMiniRoom } from '@/src/player/mini-room';
import { quran } from '@/src/player/quran';
import { toast } from '@/src/state/toast';
import { tvs } from '@/src/state/tvs';
import { Gradient, type GradientSpec } from '@/src/ui/Gradient';
import { useI18n } from '@/src/ui/i18n';
import { Icon, type IconName } from '@/src/ui/icons/Icon';
import { useLayout } from '@/src/ui/layout';
import { Tap } from '@/src/ui/Tap';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';

const MINI_PLAYER_MAX_WIDTH = 720;
const MARGIN = 14;
/** Narrower windows have no room for the TV's button. */
const TV_MIN_WIDTH = 430;
/** Eleven pixels, at which a narrow phone shows the reciter and the time left in full. */
const LEAST_DETAIL = 11 / 14;

type Props = { placement: 'tabs' | 'stack'; bare?: boolean };

/** What is being heard, in a slim bar over the tabs or at the foot of another screen. */
export function MiniPlayer({ placement, bare = false }: Props) {
  const shows = useMiniPlayerVisible(bare);
  return shows ? <Bar placement={placement} /> : null;
}

/** The bar over the screens of the stack that have room for it. */
export function StackMiniPlayer() {
  const route = routeOfSegments(useSegments());
  const room = useStackMiniRoom()(route);
  if (!miniPlayerOnStack(route)) return null;
  return (
    <>
      {room > 0 && <Gradient spec={EDGE} style={[styles.edge, { bottom: room }]} />}
      <MiniPlayer placement="stack" />
    </>
  );
}

/** Fades the screen out above the bar instead of cutting it off. */
const EDGE: GradientSpec = {
  linear: 'top',
  stops: [
    [0, color.night, 1],
    [1, color.night, 0],
  ],
};

function Bar({ placement }: Props) {
  const view = useMiniView();
  const { width } = useLayout();
  const { bottom } = useSafeAreaInsets();
  const edges = useRowEdges();
  const beside = useBarsBeside() && placement === 'tabs';
  const slim = beside && miniBesideSlim(width, edges);
  if (!view) return null;

  const margin = Math.max(MARGIN, Math.floor((width - MINI_PLAYER_MAX_WIDTH) / 2));
  const box = beside ? miniBesideBox(edges) : null;
  const above = placement === 'stack' ? STACK_MINI_GAP : CAPSULE_TOP + MINI_PLAYER_GAP;
  const place: ViewStyle = box
    ? { start: box.start, end: box.end, bottom: bottom + box.bottom }
    : { left: margin, right: margin, bottom: bottom + above };
  return (
    <View testID="mini" style={[styles.bar, place, !view.steps && styles.tall]}>
      <Sign {...view} />
      <TitleAndDetail {...view} />
      {view.retry && <Retry />}
      {view.steps && !slim && (
        <>
          {width >= TV_MIN_WIDTH && <SendToTv />}
          <SmallButton icon="prevAyah" label="player.mini.prev" onPress={() => quran.stepAyah(-1)} />
          <SmallButton icon="nextAyah" label="player.mini.next" onPress={() => quran.stepAyah(1)} />
        </>
      )}
      <SmallButton icon="stop" label="player.mini.stop" onPress={quran.stop} />
      {view.steps && <Progress />}
    </View>
  );
}

function useMiniView(): MiniView | null {
  const i18n = useI18n();
  const progress = voices.use(({ progress }) => progress);
  return quran.use((recited) => {
    const pack = quranPacks().find(({ id }) => id === recited.pack);
    const streaming = quran.isStreaming(recited.player.surah);
    return pack ? miniView({ ...recited, pack, progress: progress[pack.id] ?? null, streaming }, i18n) : null;
  });
}

function Sign({ sign }: MiniView) {
  const { t } = useI18n();
  const plays = sign === 'pause';
  if (sign === 'spinner' || sign === 'download')
    return (
      <View style={[styles.sign, styles.quiet]}>
        {sign === 'spinner' ? (
          <ActivityIndicator size="small" color={color.aqua} />
        ) : (
          <Icon name="download" size={18} color={color.aqua} />
        )}
      </View>
    );
  return (
    <Tap
      testID="mini.toggle"
      aria-label={t(plays ? 'player.mini.pause' : 'player.mini.play')}
      hitSlop={8}
      onPress={() => (quran.read().player.gap ? quran.skipGap() : quran.toggle())}
      style={styles.sign}
      pressedStyle={{ opacity: 0.7 }}
    >
      <Icon name={sign} size={18} color={color.night} />
    </Tap>
  );
}

function TitleAndDetail({ title, detail, opens, steps }: MiniView) {
  const { t } = useI18n();
  const scale = Math.max(1, useFontScale());
  // Leaves out the title if the detail names the surah: a low home has no room for both.
  const named = !steps && detail.includes(title);
  const lines = (
    <>
      {!named && (
        <FitText least={0.75} style={text.smallName}>
          {title}
        </FitText>
      )}
      {detail !== '' &&
        (steps ? (
          <FitText least={LEAST_DETAIL / scale} style={[text.fine, styles.detail]}>
            {detail}
          </FitText>
        ) : (
          <Text numberOfLines={4} style={[text.fine, styles.detail]}>
            {detail}
          </Text>
        ))}
    </>
  );
  if (!opens)
    return (
      <View accessible aria-label={`${title}. ${detail}`} style={styles.words}>
        {lines}
      </View>
    );
  return (
    <Tap
      testID="mini.open"
      aria-label={[
        t('player.mini.open', { surah: surahName(Number(opens.n)), ayah: opens.ayah ?? '' }),
        detail,
      ]
        .filter(Boolean)
        .join('. ')}
      hitSlop={{ top: 6, bottom: 6 }}
      onPress={() => router.push({ pathname: '/surah/[n]', params: opens })}
      style={styles.words}
      pressedStyle={{ opacity: 0.8 }}
    >
      {lines}
    </Tap>
  );
}

function Retry() {
  const { t } = useI18n();
  return (
    <Tap
      testID="mini.retry"
      hitSlop={6}
      onPress={quran.retryNext}
      style={styles.retry}
      pressedStyle={{ opacity: 0.7 }}
    >
      <Text style={[text.label, styles.again]}>{t('quran.next.retry')}</Text>
    </Tap>
  );
}

/** Opens the ayah that is playing on the first paired TV. Pauses here if that worked over the local network. */
function SendToTv() {
  const i18n = useI18n();
  const { t } = i18n;
  const pairing = tvs.use((known) => known.pairings()[0]);
  const sending = useRef(false);
  if (!pairing) return null;
  const send = async () => {
    if (sending.current) return;
    sending.current = true;
    const { surah, ayah } = quran.read().player;
    try {
      await tvs.reach(pairing.tv);
      const place = { surah, ayah: Math.max(ayah, 1) };
      const result = await tvs.send(pairing.tv, { type: 'quran', action: 'open', ...place });
      if (!result.ok || result.via !== 'lan') return toast(sendResultText(result, i18n));
      quran.pause();
      const named = pairing.name ? 'glue.mini.toTv.done' : 'glue.mini.toTv.done.unnamed';
      toast(t(named, { surah: surahName(surah), tv: pairing.name }));
    } catch (error) {
      log('mini-to-tv-failed', error);
    } finally {
      sending.current = false;
    }
  };
  return <SmallButton icon="tv" label="player.mini.toTv" onPress={send} />;
}

type SmallButtonProps = {
  icon: IconName;
  label: `player.mini.${'prev' | 'next' | 'stop' | 'toTv'}`;
  onPress: () => void;
};

/** Counts each press, however fast they come. `Tap` would ignore some. */
function SmallButton({ icon, label, onPress }: SmallButtonProps) {
  const { t } = useI18n();
  return (
    <Pressable
      role="button"
      testID={`mini.${icon}`}
      aria-label={t(label)}
      onPress={onPress}
      style={({ pressed }) => [styles.small, pressed && { opacity: 0.6 }]}
    >
      <Icon name={icon} size={18} color={icon === 'stop' ? color.cream3 : color.cream} />
    </Pressable>
  );
}

function Progress() {
  const percent = quran.use(({ player: { positionMs, durationMs } }) =>
    durationMs > 0 ? Math.round(clamp(positionMs / durationMs, 0, 1) * 100) : 0,
  );
  return (
    <View style={styles.track}>
      <View testID="mini.progress" style={[styles.passed, { width: `${percent}%` }]} />
    </View>
  );
}

const styles = StyleSheet.create({
  edge: { position: 'absolute', left: 0, right: 0, height: 24, pointerEvents: 'none' },
  bar: {
    position: 'absolute',
    flexDirection: 'row',
    alignItems: 'center',
    height: MINI_PLAYER_HEIGHT,
    paddingStart: 8,
    paddingEnd: 4,
    overflow: 'hidden',
    borderRadius: MINI_PLAYER_HEIGHT / 2,
    borderWidth: 1,
    borderColor: color.glassEdge,
    backgroundColor: color.glassQuran,
    boxShadow: '0 10px 30px rgba(0, 0, 0, 0.35)',
  },
  tall: { height: 'auto', minHeight: MINI_PLAYER_HEIGHT, paddingVertical: 3 },
  sign: {
    width: 42,
    height: 42,
    borderRadius: 21,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: color.aqua,
  },
  quiet: { backgroundColor: 'rgba(111, 224, 239, 0.14)' },
  words: { flex: 1, minWidth: 0, paddingStart: 10, paddingEnd: 2 },
  detail: { fontVariant: ['lining-nums', 'tabular-nums'], lineHeight: 17 },
  retry: { minHeight: 40, justifyContent: 'center', paddingHorizontal: 6 },
  again: { letterSpacing: 0.5, color: color.aqua },
  small: { width: 44, height: 48, alignItems: 'center', justifyContent: 'center' },
  track: { position: 'absolute', bottom: 0, left: 0, right: 0, height: 2 },
  passed: { height: 2, backgroundColor: color.aqua },
});
