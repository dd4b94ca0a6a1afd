import { useIsFocused } from 'expo-router';
import { Pressable, StyleSheet, View, type ViewStyle } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import Animated from 'react-native-reanimated';
import { cityWithClock } from '@/core/home/calculation';
import { homeMasjidView } from '@/core/home/masjid';
import { useTravelAsk } from '@/src/places/use-travel-ask';
import { useBack } from '@/src/platform/back';
import { playHaptic } from '@/src/platform/haptics';
import { inertProps } from '@/src/platform/inert';
import { Stage } from '@/src/stage/Stage';
import { chooseWorld, useStage } from '@/src/stage/use-stage';
import { StageTurn } from '@/src/stage/world-frame';
import { useBarScrim } from '@/src/state/bar-scrim';
import { useView } from '@/src/state/use-view';
import { useReducedMotion } from '@/src/ui/display';
import { useI18n } from '@/src/ui/i18n';
import { PausedClock } from '@/src/ui/PausedClock';
import { radius } from '@/src/ui/theme';
import { useSecondTapGuard } from '@/src/ui/use-second-tap-guard';
import { useStableCallbacks } from '@/src/ui/use-stable-callbacks';
import { Chrome, type ChromeDates, TopFade } from './Chrome';
import { DayTimes } from './DayTimes';
import { Deck } from './deck/Deck';
import { DeckContents } from './deck/DeckContents';
import { DeckHandle } from './deck/DeckHandle';
import { ModeDots } from './ModeDots';
import { PauseWhenCovered } from './PauseWhenCovered';
import { useDayPanel } from './times/use-day-panel';
import { useDeckHint } from './use-deck-hint';
import { useHomeFades } from './use-home-fades';
import { useHomeFrame } from './use-home-frame';
import { useHomeGestures } from './use-home-gestures';
import { useInfoSheets } from './use-info-sheets';
import { useLinkedMode } from './use-linked-mode';
import { usePlaceLine } from './use-place-line';

/** The stage, with the deck that comes up over it and the day panel that unfolds over both. One moves at a time. */
export function HomeReady({ dates }: { dates: ChromeDates }) {
  const { t } = useI18n();
  const reducedMotion = useReducedMotion();
  const focused = useIsFocused();
  const model = useStage();
  const { kinds, index, names } = model;
  const frame = useHomeFrame(kinds.length);
  const { width, height, foot, tablet } = frame;
  const { range } = frame.deck;
  const { full } = frame.times;

  const dayPanel = useDayPanel(reducedMotion);
  const { sheet, body, stageTurn } = useHomeGestures(model, frame, dayPanel.open);
  const { lift, raised } = sheet;
  const scrim = useBarScrim({ active: raised });
  const fades = useHomeFades({ lift, range, unfolded: dayPanel.progress, isDayFull: full, tablet });

  const place = usePlaceLine();
  const placeName = useView(cityWithClock);
  const travel = useTravelAsk();
  const masjid = useView(
    (now, settings, i18n) => {
      const { context, view } = model.viewAt(now);
      return homeMasjidView(context, settings, i18n, view.day);
    },
    [model.viewAt],
  );
  const { openModes, openCalc, openNight, openSound, sheets } = useInfoSheets({
    masjid,
    falakOk: model.falakOk,
  });

  useBack(focused && raised, sheet.close);
  useBack(focused && dayPanel.open, dayPanel.fold);
  useDeckHint(sheet, focused, dayPanel.isOpen);
  useLinkedMode(kinds, (world) => {
    dayPanel.fold();
    if (sheet.isRaised()) sheet.close();
    chooseWorld(world);
  });

  const unfoldDay = () => {
    if (sheet.isRaised() || dayPanel.isOpen()) return;
    void playHaptic('light');
    dayPanel.unfold();
  };
  const guard = useSecondTapGuard([dayPanel.open], true);
  const handlers = useStableCallbacks({ onRailPress: unfoldDay, onSound: openSound });

  return (
    <View testID="home" {...guard} onLayout={frame.measure} style={styles.home}>
      <GestureDetector gesture={sheet.pull}>
        <View style={styles.fill}>
          <GestureDetector gesture={stageTurn.turn}>
            <View {...inertProps(raised || dayPanel.open)} style={[styles.stage, { height }]}>
              <Animated.View
                style={[styles.fill, styles.box, raised && !tablet && styles.rounded, fades.stage]}
              >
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
                      place={placeName}
                      {...handlers}
                      sheetUp={raised}
                      focused={focused}
                      timesOpen={dayPanel.open}
                    />
                  </StageTurn>
                </PauseWhenCovered>
              </Animated.View>
              <Animated.View pointerEvents="none" style={[styles.fill, styles.dark, fades.stageShade]} />
              <TopFade />
              <Animated.View pointerEvents="box-none" style={[styles.fill, fades.bars]}>
                <DeckHandle sheet={sheet} range={range} bottom={foot} />
                {frame.dots && (
                  <Animated.View
                    testID="home.index"
                    style={[styles.dots, { top: frame.dotsTop }, fades.dots]}
                  >
                    <ModeDots
                      names={names}
                      index={index}
                      pos={model.pos}
                      onNext={model.turnNext}
                      onModes={openModes}
                      label={t('home.index.label', { mode: names[index] ?? '' })}
                      nextLabel={t('home.index.next')}
                    />
                  </Animated.View>
                )}
              </Animated.View>
            </View>
          </GestureDetector>
          <Deck sheet={sheet} body={body} top={frame.deck.top} height={height} foot={foot} scroll={scrim}>
            <PausedClock paused={!raised}>
              <DeckContents onStage={kinds[index]} raised={raised} />
            </PausedClock>
          </Deck>
        </View>
      </GestureDetector>
      <Chrome dates={dates} tablet={tablet} style={fades.bars} onHeight={frame.setChromeHeight} />
      {dayPanel.open && !full && (
        <Animated.View aria-hidden style={[styles.fill, styles.dark, fades.dayShade]}>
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
          onQiyam={openNight}
          onCalc={openCalc}
        />
      )}
      {sheets}
      {travel.sheet}
    </View>
  );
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
