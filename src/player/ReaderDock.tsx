import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { quranPacks } from '@/core/content/list';
import { contentName } from '@/core/content/names';
import type { PlayerDock } from '@/core/document/terms';
import {
  type DockPlace,
  type DockView,
  dockCursor,
  dockView,
  isElsewhere,
  steppedCursor,
  steppedSurah,
} from '@/core/player/dock-view';
import { isActive } from '@/core/player/state';
import { surahName } from '@/core/player/texts';
import { voices } from '@/src/content/voices';
import { FitText } from '@/src/platform/fit-text';
import { useFontScale } from '@/src/platform/font-scale';
import { settings } from '@/src/state/settings';
import { toast } from '@/src/state/toast';
import { useI18n } from '@/src/ui/i18n';
import { Icon } from '@/src/ui/icons/Icon';
import { LiveText } from '@/src/ui/LiveRegion';
import { useLayout } from '@/src/ui/layout';
import { Tap } from '@/src/ui/Tap';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';
import { useOnChange } from '@/src/ui/use-on-change';
import {
  DockButton,
  FormButton,
  PillButton,
  PlayButton,
  RepeatButton,
  RetryButton,
  SpeedButton,
} from './dock/Buttons';
import { DockPanel, setDockForm, useDockForm } from './dock/Panel';
import { ProgressLine, ScrubBar } from './dock/ScrubBar';
import { quran } from './quran';
import { ReciterSheet } from './ReciterSheet';
import { RepeatSheet } from './RepeatSheet';
import { SleepSheet } from './SleepSheet';

type Props = DockPlace & {
  /** Moves the reader to an ayah of its surah. */
  onCursor: (ayah: number) => void;
  /** Opens another surah in the reader. */
  onSurah: (surah: number) => void;
};

/** Narrower windows show only the moon, and not the word "sleep", once a time is set. */
const WORDS_MIN_WIDTH = 430;
/** Narrower windows have no room for a surah's number of ayahs, or for the name of a playlist. */
const TITLE_MIN_WIDTH = 360;
const useIsNarrow = () => useLayout().width < TITLE_MIN_WIDTH * useFontScale();

type DockProps = {
  view: DockView;
  place: DockPlace;
  step: (by: 1 | -1) => void;
  /** Whether a button has just changed the dock's form. */
  changed: boolean;
  changeForm: (form: PlayerDock) => void;
};

type FullDockProps = DockProps & {
  onCursor: (ayah: number) => void;
  stepSurah: (by: 1 | -1) => void;
  openSheet: (sheet: 'repeat' | 'sleep' | 'reciter') => void;
};

/** The reader's player: a slim bar at the bottom of the screen, or a full one with all controls. */
export function ReaderDock({ onCursor, onSurah, ...place }: Props) {
  const { t } = useI18n();
  const full = useDockForm() === 'full';
  const [sheet, setSheet] = useState<'repeat' | 'sleep' | 'reciter' | null>(null);
  const [changed, setChanged] = useState(false);
  // The button may be shown anew at any time, and takes the focus only right after the change.
  useOnChange([full], () => setChanged(false));
  const view = useDockView(place);
  const close = () => setSheet(null);
  useYourTurnToast(view.gap);
  useMissingTranslationToast();

  const step = (by: 1 | -1) => {
    const { player } = quran.read();
    const cursor = steppedCursor(player, place, by);
    if (!isElsewhere(player, place)) quran.stepAyah(by);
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
  const changeForm = (form: PlayerDock) => {
    setChanged(true);
    setDockForm(form);
  };
  const form = { view, place, step, changed, changeForm };

  return (
    <>
      <LiveText style={styles.told}>{view.line.silence ? view.line.text : ''}</LiveText>
      <DockPanel full={full}>
        {full ? (
          <FullDock {...form} {...{ onCursor, stepSurah }} openSheet={setSheet} />
        ) : (
          <SlimDock {...form} />
        )}
      </DockPanel>
      <RepeatSheet
        open={sheet === 'repeat'}
        onClose={close}
        surah={place.surah}
        cursor={dockCursor(place)}
        onSaid={toast}
      />
      <ReciterSheet open={sheet === 'reciter'} onClose={close} />
      <SleepSheet open={sheet === 'sleep'} onClose={close} onSaid={toast} />
    </>
  );
}

function SlimDock({ view, place, step, changed, changeForm }: DockProps) {
  const { t } = useI18n();
  const { title, line, sleep } = view;
  const isNarrow = useIsNarrow();
  const words = sleep === '' ? line.text : `${line.text} · ${t('player.dock.sleep')} ${sleep}`;
  const more = () => changeForm('full');
  return (
    <>
      <ProgressLine follows={view.follows} title={title} onStep={step} />
      <View style={[styles.row, styles.slim]}>
        <PlayButton view={view} place={place} size={48} />
        <Tap
          aria-label={joinSentences(title, words, t('player.dock.more'))}
          hitSlop={{ top: 4, bottom: 4 }}
          onPress={more}
          style={styles.words}
        >
          {!line.long && (
            <FitText least={isNarrow ? 0.55 : 0.75} style={text.smallName}>
              {title}
            </FitText>
          )}
          <FitText
            testID="dock.line"
            lines={line.long ? 5 : 1}
            style={[text.fine, sleep !== '' && { color: color.gold }]}
          >
            {words}
          </FitText>
        </Tap>
        {line.retry ? (
          <RetryButton />
        ) : (
          <>
            <DockButton icon="nextAyah" label={t('player.dock.nextAyah')} onPress={() => step(1)} />
            <FormButton icon="chevronUp" label={t('player.dock.more')} onPress={more} replaces={changed} />
          </>
        )}
      </View>
    </>
  );
}

function FullDock({ view, place, step, changed, changeForm, onCursor, stepSurah, openSheet }: FullDockProps) {
  const { t } = useI18n();
  const { line, sleep } = view;
  const { width, compact } = useLayout();
  const sleepWords = sleep === '' || width >= WORDS_MIN_WIDTH ? [sleep, t('player.dock.sleep')] : [sleep];
  const stop = () => {
    quran.stop();
    toast(t('player.dock.stopped'));
  };
  return (
    <>
      <ScrubBar follows={view.follows} title={view.title} onStep={step} place={place} onCursor={onCursor}>
        <View style={[styles.row, !line.long && styles.status]}>
          <Tap
            aria-label={joinSentences(
              line.text === view.voice ? '' : line.text,
              t('player.dock.reciter', { name: view.voice }),
            )}
            onPress={() => openSheet('reciter')}
            style={[styles.words, styles.reciter]}
          >
            <FitText testID="dock.line" lines={line.long ? 5 : 1} style={[text.help, styles.shrinks]}>
              {line.text}
            </FitText>
            {!line.long && <Icon name="chevronDown" size={13} color={color.aqua} />}
          </Tap>
          {line.retry && <RetryButton />}
          <FormButton
            icon="chevronDown"
            label={t('player.dock.fewer')}
            onPress={() => changeForm('slim')}
            replaces={changed}
          />
        </View>
      </ScrubBar>
      <View style={[styles.controls, compact && styles.row]}>
        <View style={[styles.row, styles.spread, compact && styles.grows]}>
          <SpeedButton {...view.speed} />
          <DockButton icon="prevAyah" label={t('player.dock.prevAyah')} onPress={() => step(-1)} />
          <PlayButton view={view} place={place} size={56} />
          <DockButton icon="nextAyah" label={t('player.dock.nextAyah')} onPress={() => step(1)} />
          <RepeatButton {...view.repeat} onPress={() => openSheet('repeat')} />
        </View>
        <View style={[styles.row, styles.extra, !compact && styles.below]}>
          <PillButton
            icon="prevSurah"
            words={t('player.dock.surah')}
            label={t('player.dock.prevSurah')}
            onPress={() => stepSurah(-1)}
          />
          <PillButton
            icon="sleep"
            gold={sleep !== ''}
            words={sleepWords.filter(Boolean).join(' · ')}
            label={[t('player.dock.sleep.label'), sleep].filter(Boolean).join(', ')}
            onPress={() => openSheet('sleep')}
          />
          <PillButton
            icon="stop"
            words={t('player.dock.stop')}
            label={t('player.dock.stop')}
            onPress={stop}
          />
          <PillButton
            icon="nextSurah"
            last
            words={t('player.dock.surah')}
            label={t('player.dock.nextSurah')}
            onPress={() => stepSurah(1)}
          />
        </View>
      </View>
    </>
  );
}

/** Joins texts for the screen reader, with a single full stop between them. */
const joinSentences = (...parts: string[]) =>
  parts
    .filter(Boolean)
    .map((part) => part.replace(/\.$/, ''))
    .join('. ');

function useDockView(place: DockPlace): DockView {
  const i18n = useI18n();
  const rate = settings.use(({ quran: { player } }) => player.rate);
  const progress = voices.use(({ progress }) => progress);
  const isNarrow = useIsNarrow();
  useSleepCountdown();
  return quran.use((recited) => {
    const packs = quranPacks();
    const pack = packs.find(({ id }) => id === recited.pack) ?? packs[0];
    const streaming = quran.isStreaming(recited.player.surah);
    const input = { recited, place, pack, streaming, rate, now: Date.now(), isNarrow };
    return dockView({ ...input, progress: progress[pack.id] ?? null }, i18n);
  });
}

/** Re-renders regularly while the sleep timer runs, so that its minutes count down. */
function useSleepCountdown() {
  const [, draw] = useState(0);
  const timed = quran.use(({ player }) => player.sleep?.kind === 'time');
  useEffect(() => {
    if (!timed) return;
    const timer = setInterval(() => draw((times) => times + 1), 15_000);
    return () => clearInterval(timer);
  }, [timed]);
}

function useYourTurnToast(gap: boolean) {
  const { t } = useI18n();
  const words = t('player.dock.yourTurn');
  useEffect(() => {
    if (gap) toast(words);
  }, [gap, words]);
}

/** For a sentence or two. */
const LONG_TOAST_MS = 6000;

/** Tells users who chose the translation, once in each surah, why it doesn't come. */
function useMissingTranslationToast() {
  const i18n = useI18n();
  const { surah, missing } = quran.use(({ player }) => ({
    surah: player.surah,
    missing: isActive(player) && quran.translationMissing(player.surah),
  }));
  const words = missing
    ? i18n.t('quran.translationMissing.phone.settings', { voice: contentName(missing, i18n) })
    : '';
  useOnChange([surah, words], () => toast(words, LONG_TOAST_MS));
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  /** A live region, for the screen reader only: it doesn't announce text inside a button by itself. */
  told: { position: 'absolute', width: 1, height: 1, overflow: 'hidden', color: 'transparent' },
  slim: { flex: 1, paddingBottom: 6 },
  status: { marginVertical: -4 },
  /** In a row if the window is low. */
  controls: { columnGap: 20, marginTop: 8 },
  spread: { justifyContent: 'space-between' },
  grows: { flex: 1 },
  extra: { flexWrap: 'wrap', justifyContent: 'center', gap: 4 },
  below: {
    marginTop: 8,
    paddingVertical: 8,
    borderTopWidth: 1,
    borderTopColor: 'rgba(246, 236, 216, 0.1)',
  },
  words: { flex: 1, minWidth: 0, justifyContent: 'center', marginLeft: 10 },
  reciter: {
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'flex-start',
    gap: 6,
  },
  shrinks: { flexShrink: 1 },
});
