import { useIsFocused } from 'expo-router';
import { type PropsWithChildren, useCallback, useMemo, useState } from 'react';
import { Pressable, StyleSheet, View, type ViewStyle } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import Animated, {
  interpolate,
  type SharedValue,
  useAnimatedReaction,
  useAnimatedRef,
  useAnimatedStyle,
  useDerivedValue,
  useSharedValue,
} from 'react-native-reanimated';
import { scheduleOnRN, scheduleOnUI } from 'react-native-worklets';
import { placeWithClock } from '@/core/home/calculation';
import { SHEET_AT_END, type WorldScroll } from '@/core/home/deck-pull';
import { homeMasjidView } from '@/core/home/masjid';
import { homeGesture } from '@/core/home/times-panel';
import type { NightSpan } from '@/core/prayer/context';
import type { FardPrayer } from '@/core/prayer/terms';
import { litMode } from '@/core/stage/turn';
import { SoundSheet } from '@/src/adhan/SoundSheet';
import { useTravelAsk } from '@/src/places/use-travel-ask';
import { useBack } from '@/src/platform/back';
import { feel } from '@/src/platform/haptics';
import { inert } from '@/src/platform/inert';
import { Stage } from '@/src/stage/Stage';
import { useStageTurn } from '@/src/stage/use-carousel';
import { chooseWorld, useStage } from '@/src/stage/use-stage';
import { StageTurn } from '@/src/stage/world-frame';
import { useBarScrim } from '@/src/state/bar-scrim';
import { useView } from '@/src/state/use-view';
import { useReducedMotion } from '@/src/ui/display';
import { useI18n } from '@/src/ui/i18n';
import { RestingClock } from '@/src/ui/RestingClock';
import { useSteady } from '@/src/ui/steady';
import { radius } from '@/src/ui/theme';
import { CalcSheet } from './CalcSheet';
import { Chrome, type ChromeDates, TopFade } from './Chrome';
import { DayTimes } from './DayTimes';
import { Deck } from './deck/Deck';
import { DeckContents } from './deck/DeckContents';
import { DeckHandle } from './deck/DeckHandle';
import { ModeDots } from './ModeDots';
import { ModesSheet } from './ModesSheet';
import { QiyamSheet } from './QiyamSheet';
import { useDayPanel } from './times/use-day-panel';
import { useDeckHint } from './use-deck-hint';
import { useHomeFrame } from './use-home-frame';
import { useHomeSheet } from './use-home-sheet';
import { useLinkedMode } from './use-linked-mode';
import { usePlaceLine } from './use-place-line';

/** The stage with the deck under it and the day's times over it. One of the three moves at a time. */
export function HomeReady({ dates }: { dates: ChromeDates }) {
  const { t } = useI18n();
  const reducedMotion = useReducedMotion();
  const focused = useIsFocused();
  const model = useStage();
  const { kinds, index, names, pos } = model;
  const frame = useHomeFrame(kinds.length);
  const { width, height, foot, tablet } = frame;
  const dayPanel = useDayPanel(reducedMotion);

  const { world, scrolled } = useWorldScrolls(kinds, pos);
  const body = useAnimatedRef<Animated.ScrollView>();
  const sheet = useHomeSheet({ ...frame.deck, enabled: !dayPanel.open, body, world });
  const { lift, pull, raised } = sheet;
  const canTurn = homeGesture(dayPanel.open, raised) && kinds.length > 1;
  const turn = useStageTurn(model, { enabled: canTurn, width });
  const stageTurn = useMemo(() => ({ turn, on: canTurn, pull, scrolled }), [turn, canTurn, pull, scrolled]);
  const scrim = useBarScrim({ active: raised });

  const [modes, setModes] = useState(false);
  const [calculation, setCalculation] = useState(false);
  const [night, setNight] = useState<NightSpan | null>(null);
  const [sound, setSound] = useState<{ open: boolean; prayer?: FardPrayer }>({ open: false });
  const openSound = (prayer?: FardPrayer) => setSound({ open: true, prayer });
  const place = usePlaceLine();
  const label = useView(placeWithClock);
  const travel = useTravelAsk();
  const masjid = useView(
    (now, settings, i18n) => {
      const { context, view } = model.viewAt(now);
      return homeMasjidView(context, settings, i18n, view.day);
    },
    [model.viewAt],
  );

  useBack(focused && raised, sheet.close);
  useBack(focused && dayPanel.open, dayPanel.fold);
  useDeckHint(sheet, dayPanel.isOpen);
  useLinkedMode(kinds, (world) => {
    dayPanel.fold();
    if (sheet.isRaised()) sheet.close();
    chooseWorld(world);
  });

  const unfold = () => {
    if (sheet.isRaised() || dayPanel.isOpen()) return;
    void feel('light');
    dayPanel.unfold();
  };

  const handlers = useSteady({ onRailPress: unfold, onSound: openSound });

  const { range } = frame.deck;
  const stageBox = useAnimatedStyle(() => ({
    // Beside a tablet's deck it would stand as a framed picture.
    transform: [{ scale: interpolate(lift.value, [0, range], [1, tablet ? 1 : 0.93], 'clamp') }],
  }));
  const stageVeil = useFadeStyle(lift, [0, range], [0, 0.62]);
  const dots = useFadeStyle(lift, [0, 0.4 * range], [1, 0]);
  const { full } = frame.times;
  const bars = useFadeStyle(dayPanel.progress, [0, 0.6], full ? [1, 0] : [1, 1]);
  // Dark enough that the hero, which the day does not cover whole on a tablet, no longer reads.
  const dayVeil = useFadeStyle(dayPanel.progress, [0, 1], [0, 0.86]);
  const covered = raised || dayPanel.open;

  return (
    <View testID="home" onLayout={frame.measure} style={styles.home}>
      <GestureDetector gesture={pull}>
        <View style={styles.fill}>
          <GestureDetector gesture={turn}>
            <View {...inert(covered)} style={[styles.stage, { height }]}>
              <Animated.View style={[styles.fill, styles.box, raised && !tablet && styles.rounded, stageBox]}>
                <PauseWhenCovered lift={lift} range={range} unfolded={dayPanel.progress}>
                  <StageTurn value={stageTurn}>
                    <Stage
                      model={model}
                      width={width}
                      height={height}
                      top={frame.top}
                      bottom={foot}
                      tablet={tablet}
                      reducedMotion={reducedMotion}
                      masjid={masjid.name}
                      chooseMasjid={!masjid.has && masjid.away === null}
                      travel={travel.chip}
                      onTravel={travel.open}
                      place={label}
                      {...handlers}
                      sheetUp={raised}
                      focused={focused}
                      timesOpen={dayPanel.open}
                    />
                  </StageTurn>
                </PauseWhenCovered>
              </Animated.View>
              <Animated.View pointerEvents="none" style={[styles.fill, styles.dark, stageVeil]} />
              <TopFade />
              <Animated.View pointerEvents="box-none" style={[styles.fill, bars]}>
                <DeckHandle sheet={sheet} range={range} bottom={foot} />
                {frame.dots && (
                  <Animated.View testID="home.index" style={[styles.dots, { top: frame.dotsTop }, dots]}>
                    <ModeDots
                      names={names}
                      index={index}
                      pos={pos}
                      onNext={model.turnNext}
                      onModes={() => setModes(true)}
                      label={t('home.index.label', { mode: names[index] ?? '' })}
                      nextLabel={t('home.index.next')}
                    />
                  </Animated.View>
                )}
              </Animated.View>
            </View>
          </GestureDetector>
          <Deck sheet={sheet} body={body} top={frame.deck.top} height={height} foot={foot} scroll={scrim}>
            <RestingClock resting={!raised}>
              <DeckContents onStage={kinds[index]} raised={raised} />
            </RestingClock>
          </Deck>
        </View>
      </GestureDetector>
      <Chrome dates={dates} tablet={tablet} style={bars} onHeight={frame.setChromeHeight} />
      {dayPanel.open && !full && (
        <Animated.View aria-hidden style={[styles.fill, styles.dark, dayVeil]}>
          <Pressable testID="home.times.veil" tabIndex={-1} onPress={dayPanel.fold} style={styles.fill} />
        </Animated.View>
      )}
      {dayPanel.open && (
        <DayTimes
          page={dayPanel.page}
          onPage={dayPanel.setPage}
          progress={dayPanel.progress}
          onFold={dayPanel.fold}
          frame={frame.times}
          tablet={tablet}
          reducedMotion={reducedMotion}
          placeLine={place.text}
          onLocate={place.locate}
          onSound={openSound}
          onQiyam={setNight}
          onCalc={() => setCalculation(true)}
        />
      )}
      <ModesSheet open={modes} onClose={() => setModes(false)} falakOk={model.falakOk} />
      <SoundSheet
        open={sound.open}
        initialPrayer={sound.prayer}
        onClose={() => setSound({ ...sound, open: false })}
      />
      <QiyamSheet night={night} onClose={() => setNight(null)} />
      <CalcSheet
        open={calculation}
        onClose={() => setCalculation(false)}
        masjid={masjid.has && !masjid.prompt ? masjid.name : ''}
      />
      {travel.sheet}
    </View>
  );
}

/** An opacity that follows another motion. */
const useFadeStyle = (motion: SharedValue<number>, way: [number, number], opacity: [number, number]) =>
  useAnimatedStyle(() => ({ opacity: interpolate(motion.value, way, opacity, 'clamp') }));

/** How far the worlds' own lists are scrolled, and that of the world in front. */
function useWorldScrolls(kinds: readonly string[], pos: SharedValue<number>) {
  const scrolls = useSharedValue<Record<string, WorldScroll | null>>({});
  const scrolled = useCallback(
    (kind: string, state: WorldScroll | null) =>
      scheduleOnUI(() => {
        'worklet';
        scrolls.value = { ...scrolls.value, [kind]: state };
      }),
    [scrolls],
  );
  const world = useDerivedValue(
    () => scrolls.value[kinds[litMode(pos.value, kinds.length)]] ?? null,
    [kinds],
  );
  return { world, scrolled };
}

type PauseProps = PropsWithChildren<{
  lift: SharedValue<number>;
  range: number;
  unfolded: SharedValue<number>;
}>;

/** Time stands still for the stage while the open deck or the opened day lies over it. */
function PauseWhenCovered({ lift, range, unfolded, children }: PauseProps) {
  const [covered, setCovered] = useState(false);
  useAnimatedReaction(
    () => unfolded.value >= 1 || lift.value >= range - SHEET_AT_END,
    (now, before) => {
      if (now !== before) scheduleOnRN(setCovered, now);
    },
    [range],
  );
  return <RestingClock resting={covered}>{children}</RestingClock>;
}

const styles = StyleSheet.create({
  home: { flex: 1, overflow: 'hidden', backgroundColor: '#000' },
  fill: { ...StyleSheet.absoluteFill },
  stage: { position: 'absolute', top: 0, left: 0, right: 0 },
  box: { overflow: 'hidden', transformOrigin: '50% 30%', willChange: 'transform' } as ViewStyle,
  rounded: { borderRadius: radius.card },
  dark: { backgroundColor: '#000' },
  dots: { position: 'absolute', left: 0, right: 0, alignItems: 'center', pointerEvents: 'box-none' },
});
