import { type ReactNode, useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import Animated, {
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { scheduleOnRN } from 'react-native-worklets';
import { quranPacks } from '@/core/content/list';
import type { PlayerDock } from '@/core/document/terms';
import {
  type DockPlace,
  type DockView,
  dockCursor,
  dockView,
  nextDockSpeed,
  playPress,
  steppedCursor,
  steppedSurah,
} from '@/core/player/dock-view';
import { noticeText, surahName } from '@/core/player/texts';
import { voices } from '@/src/content/voices';
import { Text } from '@/src/platform/text';
import { settings } from '@/src/state/settings';
import { toast } from '@/src/state/toast';
import { useReducedMotion } from '@/src/ui/display';
import { useI18n } from '@/src/ui/i18n';
import { Icon, type IconName } from '@/src/ui/icons/Icon';
import { useLayout, useSides } from '@/src/ui/layout';
import { Tap } from '@/src/ui/Tap';
import { text } from '@/src/ui/text-styles';
import { color, font, tabular } from '@/src/ui/theme';
import { useDrag } from '@/src/ui/use-drag';
import { quran, useHasAudio } from './quran';
import { ReciterSheet } from './ReciterSheet';
import { RepeatSheet } from './RepeatSheet';
import { ProgressLine, ScrubBar } from './ScrubBar';
import { SleepSheet } from './SleepSheet';

export const DOCK_SLIM_HEIGHT = 76;
export const DOCK_FULL_HEIGHT = 216;
export const DOCK_BOTTOM = 12;
const SIDE = 10;
const MAX_WIDTH = 720;
const PULSE_MS = 800;

const useForm = (): PlayerDock => settings.use(({ quran: { player } }) => player.dock);

/** The room that the dock takes above the bottom safe edge. */
export const useDockSpace = () => (useForm() === 'full' ? DOCK_FULL_HEIGHT : DOCK_SLIM_HEIGHT) + DOCK_BOTTOM;

type Props = DockPlace & {
  /** Moves the reader to an ayah of its surah. */
  onCursor: (ayah: number) => void;
  /** Opens another surah in the reader. */
  onSurah: (surah: number) => void;
};

/** Hears what is read: a slim bar over the foot of the reader, or a full one with all controls. */
export function ReaderDock({ onCursor, onSurah, ...place }: Props) {
  const { t } = useI18n();
  const full = useForm() === 'full';
  const [sheet, setSheet] = useState<'repeat' | 'sleep' | 'reciter' | null>(null);
  const view = useDockView(place);
  const close = () => setSheet(null);
  useNotices();
  useYourTurn(view.gap);

  const step = (by: 1 | -1) => {
    const cursor = steppedCursor(quran.read().player, place, by);
    quran.stepAyah(by);
    if (cursor !== null) onCursor(cursor);
  };
  const stepSurah = (by: 1 | -1) => {
    const { from, surah, plays } = steppedSurah(quran.read().player, place, by);
    if (surah === null) {
      const end = by < 0 ? 'player.dock.firstSurah' : 'player.dock.lastSurah';
      return toast(t(end, { surah: surahName(from) }));
    }
    onSurah(surah);
    if (plays) quran.play(surah);
  };
  const stop = () => {
    quran.stop();
    toast(t('player.dock.stopped'));
  };
  const bar = { follows: view.follows, title: view.title, onStep: step };

  return (
    <>
      <Frame full={full}>
        {full ? (
          <>
            <ScrubBar {...bar} place={place} onCursor={onCursor}>
              <View style={styles.row}>
                <Tap
                  aria-label={t('player.dock.reciter', { name: view.voice })}
                  onPress={() => setSheet('reciter')}
                  style={[styles.words, styles.reciter]}
                >
                  <Text testID="dock.line" numberOfLines={1} style={[text.help, styles.shrinks]}>
                    {view.line.text}
                  </Text>
                  <Icon name="chevronDown" size={13} color={color.aqua} />
                </Tap>
                {view.line.retry ? (
                  <Retry />
                ) : (
                  <Text numberOfLines={1} style={[text.detail, styles.title]}>
                    {view.title}
                  </Text>
                )}
                <Round icon="chevronDown" label={t('player.dock.fewer')} onPress={() => setForm('slim')} />
              </View>
            </ScrubBar>
            <View style={[styles.row, styles.spread]}>
              <Speed {...view.speed} />
              <Round icon="prevAyah" label={t('player.dock.prevAyah')} onPress={() => step(-1)} />
              <Play view={view} place={place} size={56} />
              <Round icon="nextAyah" label={t('player.dock.nextAyah')} onPress={() => step(1)} />
              <Repeat {...view.repeat} onPress={() => setSheet('repeat')} />
            </View>
            <View style={[styles.row, styles.extra]}>
              <Pill
                icon="prevSurah"
                words={t('player.dock.surah')}
                label={t('player.dock.prevSurah')}
                onPress={() => stepSurah(-1)}
              />
              <Pill
                icon="sleep"
                gold={view.sleep !== ''}
                words={[view.sleep, t('player.dock.sleep')].filter(Boolean).join(' · ')}
                label={[t('player.dock.sleep.label'), view.sleep].filter(Boolean).join(', ')}
                onPress={() => setSheet('sleep')}
              />
              <Pill icon="stop" words={t('player.dock.stop')} label={t('player.dock.stop')} onPress={stop} />
              <Pill
                icon="nextSurah"
                last
                words={t('player.dock.surah')}
                label={t('player.dock.nextSurah')}
                onPress={() => stepSurah(1)}
              />
            </View>
          </>
        ) : (
          <>
            <ProgressLine {...bar} />
            <View style={[styles.row, styles.slim]}>
              <Play view={view} place={place} size={48} />
              <Tap
                aria-label={`${view.title}. ${t('player.dock.more')}`}
                onPress={() => setForm('full')}
                style={styles.words}
              >
                <Text numberOfLines={1} style={text.smallName}>
                  {view.title}
                </Text>
                <Text
                  testID="dock.line"
                  numberOfLines={view.line.long ? 2 : 1}
                  style={[text.fine, view.sleep !== '' && { color: color.gold }]}
                >
                  {view.sleep === ''
                    ? view.line.text
                    : `${view.line.text} · ${t('player.dock.sleep')} ${view.sleep}`}
                </Text>
              </Tap>
              {view.line.retry ? (
                <Retry />
              ) : (
                <Round icon="nextAyah" label={t('player.dock.nextAyah')} onPress={() => step(1)} />
              )}
              <Round icon="chevronUp" label={t('player.dock.more')} onPress={() => setForm('full')} />
            </View>
          </>
        )}
      </Frame>
      <RepeatSheet
        open={sheet === 'repeat'}
        onClose={close}
        surah={place.surah}
        cursor={dockCursor(place)}
        onSaid={toast}
      />
      <ReciterSheet open={sheet === 'reciter'} onClose={close} />
      <SleepSheet open={sheet === 'sleep'} onClose={close} page={place.page} onSaid={toast} />
    </>
  );
}

const setForm = (dock: PlayerDock) =>
  settings.update((now) => ({
    ...now,
    quran: { ...now.quran, player: { ...now.quran.player, dock } },
  }));

function useDockView(place: DockPlace): DockView {
  const i18n = useI18n();
  const here = useHasAudio(place.surah);
  const rate = settings.use(({ quran: { player } }) => player.rate);
  const progress = voices.use(({ progress }) => progress);
  useSleepMinutes();
  return quran.use((recited) => {
    const packs = quranPacks();
    const pack = packs.find(({ id }) => id === recited.pack) ?? packs[0];
    const streaming = quran.isStreaming(recited.player.surah);
    const input = { recited, place, pack, streaming, here, rate, now: Date.now() };
    return dockView({ ...input, progress: progress[pack.id] ?? null }, i18n);
  });
}

/** The minutes that are left until sleep move by themselves. */
function useSleepMinutes() {
  const [, draw] = useState(0);
  const timed = quran.use(({ player }) => player.sleep?.kind === 'time');
  useEffect(() => {
    if (!timed) return;
    const timer = setInterval(() => draw((times) => times + 1), 15_000);
    return () => clearInterval(timer);
  }, [timed]);
}

/** Says what the player has to say, once; what was said before the dock came is old. */
function useNotices() {
  const i18n = useI18n();
  const notice = quran.use(({ player }) => player.notice);
  const said = useRef(notice);
  useEffect(() => {
    if (!notice || notice === said.current) return;
    said.current = notice;
    toast(noticeText(notice, i18n));
  }, [notice, i18n]);
}

function useYourTurn(gap: boolean) {
  const { t } = useI18n();
  const words = t('player.dock.yourTurn');
  useEffect(() => {
    if (gap) toast(words);
  }, [gap, words]);
}

/** A swipe up or down over it changes its form. */
function Frame({ full, children }: { full: boolean; children: ReactNode }) {
  const { kind, width } = useLayout();
  const { column } = useSides();
  const { bottom } = useSafeAreaInsets();
  const side = kind === 'tablet' ? Math.max(SIDE, Math.floor((width - MAX_WIDTH) / 2)) : SIDE;
  const travelled = useSharedValue(0);
  const swipe = useDrag(
    {
      testID: 'dock.swipe',
      owns: ({ x, y }) => {
        'worklet';
        if (Math.abs(x) < 10 && Math.abs(y) < 10) return null;
        return Math.abs(y) > 1.5 * Math.abs(x);
      },
      onTake: () => {
        'worklet';
      },
      onMove: ({ y }) => {
        'worklet';
        travelled.value = y;
      },
      onRelease: (_, finished) => {
        'worklet';
        if (finished && full && travelled.value > SWIPE) scheduleOnRN(setForm, 'slim');
        if (finished && !full && travelled.value < -SWIPE) scheduleOnRN(setForm, 'full');
        travelled.value = 0;
      },
    },
    [full],
  );
  return (
    <View
      testID="dock.wrap"
      style={[
        styles.wrap,
        { left: side + column.left, right: side + column.right, bottom: bottom + DOCK_BOTTOM },
      ]}
    >
      <GestureDetector gesture={swipe}>
        <View style={[styles.panel, { height: full ? DOCK_FULL_HEIGHT : DOCK_SLIM_HEIGHT }]}>{children}</View>
      </GestureDetector>
    </View>
  );
}

/** What is left of the way after the drag was taken. */
const SWIPE = 14;

function Play({ view, place, size }: { view: DockView; place: DockPlace; size: number }) {
  const pulse = usePulse(view.gap);
  const ring = useAnimatedStyle(() => ({ opacity: pulse.value }));
  const press = () => {
    const what = playPress(quran.read().player, place);
    if (what === 'play') quran.play(place.surah, dockCursor(place));
    else if (what) quran[what]();
  };
  return (
    <Tap
      testID="dock.play"
      aria-label={view.play.label}
      onPress={press}
      style={[styles.play, { width: size, height: size, borderRadius: size / 2 }]}
      pressedStyle={styles.pressed}
    >
      <Animated.View
        style={[styles.ring, { borderRadius: size, width: size + 18, height: size + 18 }, ring]}
      />
      <Animated.View style={[styles.fill, { borderRadius: size / 2 }, ring]} />
      <Icon name={view.play.icon} size={size === 56 ? 24 : 20} color={color.night} />
    </Tap>
  );
}

/** Breathes in a silence, in which it is the listener's turn. */
function usePulse(on: boolean) {
  const still = useReducedMotion();
  const pulse = useSharedValue(0);
  useEffect(() => {
    if (!on) pulse.value = 0;
    else if (still) pulse.value = 1;
    else
      pulse.value = withRepeat(
        withTiming(1, { duration: PULSE_MS, easing: Easing.inOut(Easing.ease) }),
        -1,
        true,
      );
  }, [pulse, on, still]);
  return pulse;
}

function Retry() {
  const { t } = useI18n();
  return (
    <Tap testID="dock.retry" onPress={quran.retry} style={styles.retry} pressedStyle={styles.pressed}>
      <Text style={[text.label, { color: color.aqua }]}>{t('quran.next.retry')}</Text>
    </Tap>
  );
}

const Round = ({ icon, label, onPress }: { icon: IconName; label: string; onPress: () => void }) => (
  <Tap
    testID={`dock.${icon}`}
    aria-label={label}
    onPress={onPress}
    style={styles.round}
    pressedStyle={styles.pressed}
  >
    <Icon name={icon} size={22} color={color.cream} />
  </Tap>
);

const Speed = ({ on, text: words, label }: DockView['speed']) => (
  <Tap
    testID="dock.speed"
    aria-label={label}
    onPress={() => quran.setRate(nextDockSpeed(settings.read().quran.player.rate))}
    style={styles.round}
    pressedStyle={styles.pressed}
  >
    <Text numberOfLines={1} style={[styles.speed, on && { color: color.aqua }]}>
      {words}
    </Text>
  </Tap>
);

const Repeat = ({ on, badge, label, onPress }: DockView['repeat'] & { onPress: () => void }) => (
  <Tap
    testID="dock.repeat"
    aria-label={label}
    onPress={onPress}
    style={styles.round}
    pressedStyle={styles.pressed}
  >
    <Icon name="repeat" size={22} color={on ? color.aqua : color.cream} />
    {badge !== '' && <Text style={styles.badge}>{badge}</Text>}
  </Tap>
);

type PillProps = {
  icon: IconName;
  words: string;
  label: string;
  onPress: () => void;
  gold?: boolean;
  /** The sign stands behind the words. */
  last?: boolean;
};

function Pill({ icon, words, label, onPress, gold = false, last = false }: PillProps) {
  const ink = gold ? color.gold : color.cream2;
  const sign = <Icon name={icon} size={14} color={ink} />;
  return (
    <Tap
      testID={`dock.${icon}`}
      aria-label={label}
      onPress={onPress}
      style={[styles.pill, gold && { borderColor: color.gold }]}
      pressedStyle={styles.pressed}
    >
      {!last && sign}
      <Text numberOfLines={1} style={[styles.pillWords, { color: ink }]}>
        {words}
      </Text>
      {last && sign}
    </Tap>
  );
}

const styles = StyleSheet.create({
  wrap: { position: 'absolute', pointerEvents: 'box-none' },
  panel: {
    paddingTop: 6,
    paddingHorizontal: 12,
    overflow: 'hidden',
    borderRadius: 28,
    borderWidth: 1,
    borderColor: color.glassEdge,
    backgroundColor: color.glassQuran,
    boxShadow: '0 10px 30px rgba(0, 0, 0, 0.35)',
  },
  row: { flexDirection: 'row', alignItems: 'center' },
  slim: { flex: 1, gap: 8 },
  spread: { justifyContent: 'space-between', marginTop: 2 },
  extra: {
    justifyContent: 'center',
    gap: 6,
    marginTop: 8,
    paddingTop: 8,
    borderTopWidth: 1,
    borderTopColor: 'rgba(246, 236, 216, 0.1)',
  },
  words: { flex: 1, minWidth: 0, justifyContent: 'center' },
  reciter: { flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-start', gap: 6 },
  shrinks: { flexShrink: 1 },
  title: { flexShrink: 1, textAlign: 'right' },
  round: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  pressed: { opacity: 0.65 },
  play: { alignItems: 'center', justifyContent: 'center', backgroundColor: color.aqua },
  ring: { position: 'absolute', backgroundColor: 'rgba(245, 194, 124, 0.3)' },
  fill: { position: 'absolute', inset: 0, backgroundColor: color.gold },
  retry: { minHeight: 40, justifyContent: 'center', paddingHorizontal: 8 },
  speed: { ...tabular, fontFamily: font.numeral, fontSize: 18, lineHeight: 23, color: color.cream },
  badge: {
    ...tabular,
    position: 'absolute',
    top: 3,
    right: 3,
    fontFamily: font.numeral,
    fontSize: 13,
    lineHeight: 15,
    color: color.aqua,
  },
  pill: {
    height: 36,
    flexShrink: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    paddingHorizontal: 9,
    borderRadius: 18,
    borderWidth: 1,
    borderColor: color.glassEdge,
  },
  pillWords: {
    flexShrink: 1,
    fontFamily: font.ui,
    fontSize: 12,
    letterSpacing: 0.3,
    textTransform: 'uppercase',
  },
});
