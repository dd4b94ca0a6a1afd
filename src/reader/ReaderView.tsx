import { useNavigation } from 'expo-router';
import { useEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { surahName } from '@/core/player/texts';
import { READER_BAR } from '@/core/reader/bar';
import { openedFrom, type ReaderParams } from '@/core/reader/params';
import { Text } from '@/src/platform/text';
import { Paper } from '@/src/quran/Paper';
import { goBackOrHome } from '@/src/state/openers';
import { toast } from '@/src/state/toast';
import { useReducedMotion } from '@/src/ui/display';
import { useI18n } from '@/src/ui/i18n';
import { StatusShade } from '@/src/ui/StatusShade';
import { text } from '@/src/ui/text-styles';
import { PageMode } from './page/PageMode';
import { TajweedRail } from './page/TajweedRail';
import { ReaderBar } from './ReaderBar';
import { ReaderBottomBar } from './ReaderBottomBar';
import { ScriptQuestion } from './ScriptQuestion';
import { ReaderSheets } from './sheets/ReaderSheets';
import { useBarItems } from './use-bar-items';
import { type ReaderPane, useReader } from './use-reader';
import { useReaderText } from './use-reader-text';
import { VisitBanner } from './VisitBanner';
import { SurahVerses } from './verse/SurahVerses';

type Props = { params: ReaderParams; pane?: ReaderPane };

/** The Quran, verse by verse or page by page, with the player. */
export function ReaderView({ params, pane }: Props) {
  const [navigator, state] = useReader(params, pane);
  const { reader } = navigator;
  const { place, mode } = state;
  const barsShown = state.barsShown && !state.zoomed;
  const inPane = pane !== undefined;
  const { t } = useI18n();
  const { top } = useSafeAreaInsets();
  const reducedMotion = useReducedMotion();
  const page = mode === 'page' ? reader.thePage() : undefined;
  const items = useBarItems(reader, state);
  const readerText = useReaderText();
  const { isReady, hasTajweed } = readerText;
  useEffect(() => {
    if (isReady) navigator.onTextReady();
  }, [navigator, isReady]);
  useTitle(place.surah, params, inPane);

  return (
    <View testID="reader" style={styles.screen}>
      <Paper />
      <ScriptQuestion />
      {/* Keyboards and screen readers reach the bars before the text, which may be long. */}
      <View style={styles.over}>
        <ReaderBar
          place={place}
          page={page}
          mode={mode}
          shown={barsShown}
          items={items}
          inPane={inPane}
          onLeave={() => (pane ? pane.onWhole(navigator.wholeAsk()) : goBackOrHome())}
          onMode={reader.setMode}
          onTitle={() => reader.open({ kind: 'goto' })}
        />
        {state.visit && isReady && (
          <VisitBanner
            top={top + READER_BAR + 6}
            shown={barsShown}
            inPane={inPane}
            fromHifz={openedFrom(params.from) === 'hifz'}
            onBack={goBackOrHome}
            onReadOn={() => {
              if (reader.readOnFromHere()) toast(t('reader.r2.readOn.done'));
            }}
          />
        )}
        <ReaderBottomBar reader={reader} state={state} barsShown={barsShown} inPane={inPane} />
      </View>
      {!isReady ? (
        <Text style={[text.lead, styles.loading, { paddingTop: top + 120 }]}>{t('quran.loading')}</Text>
      ) : mode === 'verse' ? (
        <SurahVerses reader={reader} state={state} text={readerText} inPane={inPane} />
      ) : (
        <PageMode reader={reader} state={state} tajweed={hasTajweed} inPane={inPane} />
      )}
      {isReady && hasTajweed && (
        <TajweedRail page={page ?? 0} shown={barsShown} reducedMotion={reducedMotion} />
      )}
      {mode === 'verse' && <StatusShade on={!barsShown} />}
      <ReaderSheets reader={reader} state={state} />
    </View>
  );
}

/**
 * Keeps the screen's title on the shown surah. A new title redraws every screen, so it is only set when another surah
 * is reached: the route already names the first one.
 */
function useTitle(surah: number, { n }: ReaderParams, inPane: boolean) {
  const navigation = useNavigation();
  const named = useRef(Number(n));
  useEffect(() => {
    if (inPane || surah === named.current) return;
    named.current = surah;
    navigation.setOptions({ title: surahName(surah) });
  }, [navigation, surah, inPane]);
}

const styles = StyleSheet.create({
  screen: { flex: 1, overflow: 'hidden' },
  loading: { textAlign: 'center' },
  over: { ...StyleSheet.absoluteFill, zIndex: 1, pointerEvents: 'box-none' },
});
