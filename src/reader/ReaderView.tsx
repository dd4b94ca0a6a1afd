import { useNavigation } from 'expo-router';
import { useCallback, useDeferredValue, useEffect, useMemo, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { TAJWEED_LAYER } from '@/core/content/layers';
import { quranLayers } from '@/core/content/list';
import { isPageBookmarked } from '@/core/document/bookmarks';
import { type Settings, withQuran } from '@/core/document/document';
import {
  meaningTranslation,
  translationInUse,
  transliterationInUse,
  withTranslationToggled,
} from '@/core/document/layers';
import { isActive } from '@/core/player/state';
import { surahName } from '@/core/player/texts';
import { pageStart } from '@/core/quran/pages';
import type { AyahRef } from '@/core/quran/units';
import { type BarItem, READER_BAR, READER_BAR_FADE } from '@/core/reader/bar';
import { pageScrolls } from '@/core/reader/page-room';
import { openedFrom, type ReaderParams } from '@/core/reader/params';
import { ayahSaveWords, pageSaveWords } from '@/core/reader/save-words';
import { readerLayers, readingView } from '@/core/reader/verse-view';
import { Text } from '@/src/platform/text';
import { useDockSpace } from '@/src/player/dock/Panel';
import { quran } from '@/src/player/quran';
import { ReaderDock } from '@/src/player/ReaderDock';
import { RepeatSheet } from '@/src/player/RepeatSheet';
import { useQuranFonts } from '@/src/quran/fonts';
import { ink } from '@/src/quran/inks';
import { Paper } from '@/src/quran/Paper';
import { isBundled, quranText, useLayers } from '@/src/quran/text';
import { leaveScreen } from '@/src/state/openers';
import { settings } from '@/src/state/settings';
import { toast } from '@/src/state/toast';
import { useReducedMotion } from '@/src/ui/display';
import { fade } from '@/src/ui/fade';
import { Gradient, type GradientSpec } from '@/src/ui/Gradient';
import { useI18n } from '@/src/ui/i18n';
import { useLayout, useSides } from '@/src/ui/layout';
import { StatusShade } from '@/src/ui/StatusShade';
import { text } from '@/src/ui/text-styles';
import { PageMode } from './page/PageMode';
import { TajweedRail } from './page/TajweedRail';
import { BARS_FADE_MS, ReaderBar } from './ReaderBar';
import { ScriptQuestion } from './ScriptQuestion';
import { ReaderSheets } from './sheets/ReaderSheets';
import { type ReaderPane, useReader } from './use-reader';
import { useReaderToasts } from './use-reader-toasts';
import { VisitBanner } from './VisitBanner';
import type { Meaning } from './verse/Block';
import { VerseMode } from './verse/VerseMode';

type Props = { params: ReaderParams; pane?: ReaderPane };

const COLUMN = 860;
const VISIT_ROOM = 54;

/** The Quran, verse by verse or page by page, with what is heard of it. */
export function ReaderView({ params, pane }: Props) {
  const [navigator, state] = useReader(params, pane);
  const { reader } = navigator;
  const { place, mode, cursor, visit } = state;
  const barsShown = state.barsShown && !state.zoomed;
  const i18n = useI18n();
  const { t } = i18n;
  const { top, bottom } = useSafeAreaInsets();
  const { column } = useSides();
  const left = pane ? 0 : column.left;
  const layout = useLayout();
  const dock = useDockSpace();
  const reducedMotion = useReducedMotion();

  const chosen = settings.use(textChoices);
  const view = useDeferredValue(chosen);
  const translation = meaningTranslation(view);
  const layers = useMemo(() => readerLayers(view), [view]);
  const bundledState = useLayers(layers.filter(isBundled));
  // A text that has to be fetched comes into what is read already.
  const downloadedState = useLayers(layers.filter((id) => !isBundled(id)));
  const fonts = useQuranFonts();
  // What is read stays where it is while another text is on its way.
  const [shown, setShown] = useState(bundledState !== 'coming' && fonts);
  if (!shown && bundledState !== 'coming' && fonts) setShown(true);
  const tajweed = view.quran.tajweed && quranText.has(TAJWEED_LAYER.id);
  useEffect(() => {
    if (shown) navigator.onTextReady();
  }, [navigator, shown]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a text that comes late is read anew
  const verses = useMemo(
    () => (shown && mode === 'verse' ? readingView(quranText, place.surah, view, i18n) : null),
    [shown, bundledState, downloadedState, mode, place.surah, view, i18n],
  );
  const peek = useMemo(() => peekAt(place.surah, view, translation), [place.surah, view, translation]);
  const heard = useHeard(mode === 'verse' ? place.surah : 0);
  const meaningShown = translationInUse(view) !== 'off';

  const save = useCallback(
    (ayah: AyahRef) => {
      const toggled = reader.toggleMark(ayah);
      if (toggled) toast(ayahSaveWords(i18n, toggled, ayah));
    },
    [reader, i18n],
  );
  const savePage = (page: number) => {
    const toggled = reader.markPage(page);
    if (toggled) toast(pageSaveWords(i18n, toggled, page));
  };
  const [repeated, setRepeated] = useState<AyahRef | null>(null);

  const handlers = useMemo(() => {
    const at = (ayah: number) => ({ surah: reader.read().place.surah, ayah });
    return {
      tap: (ayah: number, asksMeaning: boolean) => reader.tap(at(ayah), asksMeaning).more,
      hold: (ayah: number) => reader.hold(at(ayah)),
      play: (ayah: number) => reader.playFrom(at(ayah)),
      save: (ayah: number) => save(at(ayah)),
      note: (ayah: number) => reader.open({ kind: 'note', ...at(ayah) }),
      say: toast,
    };
  }, [reader, save]);

  const sayTranslation = () => {
    const before = settings.read();
    settings.update(withTranslationToggled);
    if (settings.read() === before) return;
    const on = translationInUse(settings.read()) !== 'off';
    toast(t(on ? 'reader.toast.translationOn' : 'reader.toast.translationOff'));
  };
  const backToPlayingLabel = quran.use(({ player: { status, surah, ayah } }) =>
    state.followState === 'left' && status === 'playing' && ayah > 0
      ? t('reader.goto.back', { surah: surahName(surah), ayah: i18n.number(ayah) })
      : '',
  );
  const onItem = (item: BarItem) => {
    if (item === 'translation') sayTranslation();
    else if (item === 'heard') reader.backToPlaying();
    else if (item === 'text') reader.open({ kind: 'text' });
    else if (item === 'pageMark') savePage(reader.thePage());
    else reader.open({ kind: 'meaning', ...pageStart(reader.thePage()) });
  };
  const pageMarked = settings.use((all) => isPageBookmarked(all, reader.thePage()));
  const hasPlayerMessage = quran.use(
    ({ nextWait, waiting, player }) =>
      nextWait !== null ||
      player.sajdah ||
      player.status === 'error' ||
      (waiting !== null && waiting.why !== 'coming'),
  );
  const dockShown = barsShown || hasPlayerMessage; // it says what is in the way
  const foot = bottom + (dockShown ? dock : 16);
  const inPane = pane !== undefined;
  useReaderToasts(foot, inPane);
  const barFoot = top + READER_BAR;
  useTitle(place.surah, params, inPane);

  return (
    <View testID="reader" style={styles.screen}>
      <Paper />
      <ScriptQuestion />
      {/* Whoever goes by keyboard comes to the bars before the text, which may be long. */}
      <View style={styles.over}>
        <ReaderBar
          place={place}
          page={mode === 'page' ? reader.thePage() : undefined}
          mode={mode}
          shown={barsShown}
          pageMarked={pageMarked}
          translationShown={meaningShown}
          backToPlayingLabel={backToPlayingLabel}
          inPane={inPane}
          onLeave={() => (pane ? pane.onWhole(navigator.wholeAsk()) : leaveScreen())}
          onMode={reader.setMode}
          onTitle={() => reader.open({ kind: 'goto' })}
          onItem={onItem}
        />
        {visit && shown && (
          <VisitBanner
            top={barFoot + 6}
            shown={barsShown}
            fromHifz={openedFrom(params.from) === 'hifz'}
            onBack={leaveScreen}
            onReadOn={() => {
              reader.readOnFromHere();
              toast(t('reader.r2.readOn.done'));
            }}
          />
        )}
        <View
          testID="reader.dock"
          style={[styles.dock, !dockShown && styles.off, fade(dockShown, reducedMotion ? 0 : BARS_FADE_MS)]}
        >
          {(mode === 'verse' || pageScrolls(layout)) && (
            <Gradient
              spec={FOOT}
              pointerEvents="none"
              style={[styles.foot, { height: bottom + dock + 30 }]}
            />
          )}
          <ReaderDock
            surah={place.surah}
            cursor={place.ayah}
            onCursor={reader.toAyah}
            onSurah={reader.openSurah}
          />
        </View>
      </View>
      {verses ? (
        <View style={[styles.verses, { marginLeft: left, marginRight: column.right }]}>
          <VerseMode
            view={verses}
            settings={view}
            i18n={i18n}
            anchor={state.anchor}
            cursor={cursor.surah === place.surah ? cursor.ayah : 0}
            heard={heard}
            following={heard.following && state.followState === 'along'}
            basmalaHeard={heard.basmala}
            peek={peek}
            meaningShown={meaningShown}
            reducedMotion={reducedMotion}
            top={barFoot + READER_BAR_FADE + (visit ? VISIT_ROOM : 0)}
            bottom={bottom + dock + 26}
            pad={layout.readingPad(COLUMN)}
            width={layout.width}
            handlers={handlers}
            onSettle={(ayah, far) => reader.settle({ surah: place.surah, ayah }, far)}
            registerScroll={reader.registerScroll}
            onNext={() => reader.openSurah(place.surah + 1)}
          />
        </View>
      ) : shown && mode === 'page' ? (
        <PageMode reader={reader} state={state} tajweed={tajweed} inPane={inPane} />
      ) : (
        <Text style={[text.lead, styles.loading, { paddingTop: top + 120 }]}>{t('quran.loading')}</Text>
      )}
      {shown && tajweed && (
        <TajweedRail
          page={mode === 'page' ? reader.thePage() : 0}
          shown={barsShown}
          reducedMotion={reducedMotion}
        />
      )}
      {mode === 'verse' && <StatusShade on={!barsShown} />}
      <ReaderSheets reader={reader} state={state} onSave={save} onRepeat={setRepeated} />
      <RepeatSheet
        open={repeated !== null}
        onClose={() => setRepeated(null)}
        surah={(repeated ?? place).surah}
        cursor={(repeated ?? cursor).ayah}
        toAyah={() => repeated && reader.chooseAyah(repeated)}
        onSaid={toast}
      />
    </View>
  );
}

/** The settings without the places that move while one reads, or each step would draw the text anew. */
const textChoices = (all: Settings): Settings =>
  withQuran(all, { resume: null, heard: null, readings: [], plans: [] });

/** What is heard of a surah; nothing changes for surah 0. */
function useHeard(surah: number) {
  const lit = settings.use(({ quran: { followWords } }) => followWords);
  return quran.use(({ player }) => {
    const here = isActive(player) && player.surah === surah;
    const spoken = here && player.voice === 'translation';
    return {
      ayah: here ? player.ayah : 0,
      word: here && !spoken && lit ? player.word : 0,
      spoken,
      following: here && player.status === 'playing',
      basmala: here && player.prelude === 'basmala',
    };
  });
}

function peekAt(surah: number, view: Settings, translation: string): (ayah: number) => Meaning {
  const translit = transliterationInUse(view);
  const dirOf = (id: string) => quranLayers().find((layer) => layer.id === id)?.dir ?? 'ltr';
  return (ayah) => ({
    translit: translit === 'off' ? '' : quranText.ayah(translit, surah, ayah),
    translitDir: dirOf(translit),
    translation: quranText.ayah(translation, surah, ayah),
    translationDir: dirOf(translation),
  });
}

/** The text sinks into the dark before it reaches the dock. */
const FOOT: GradientSpec = {
  linear: 'top',
  stops: [
    [0, ink.barSolid, 1],
    [0.7, ink.barSolid, 0.92],
    [1, ink.barSolid, 0],
  ],
};

const styles = StyleSheet.create({
  foot: { position: 'absolute', left: 0, right: 0, bottom: 0 },
  screen: { flex: 1, overflow: 'hidden' },
  verses: { flex: 1 },
  loading: { textAlign: 'center' },
  over: { ...StyleSheet.absoluteFill, zIndex: 1, pointerEvents: 'box-none' },
  dock: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none' },
  off: { pointerEvents: 'none' },
});

/** The screen opens under the name in its address. Another name draws every screen anew, so it waits for another surah. */
function useTitle(surah: number, { n }: ReaderParams, inPane: boolean) {
  const navigation = useNavigation();
  const named = useRef(Number(n));
  useEffect(() => {
    if (inPane || surah === named.current) return;
    named.current = surah;
    navigation.setOptions({ title: surahName(surah) });
  }, [navigation, surah, inPane]);
}
