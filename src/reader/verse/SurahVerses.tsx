import { useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { Settings } from '@/core/document/document';
import { layerDir, meaningTranslation, translationInUse, transliterationInUse } from '@/core/document/layers';
import { isActive } from '@/core/player/state';
import { READER_BAR, READER_BAR_FADE, VISIT_BANNER } from '@/core/reader/bar';
import { markAyah } from '@/core/reader/bookmark';
import type { Reader } from '@/core/reader/reader';
import type { ReaderState } from '@/core/reader/state';
import { readingView } from '@/core/reader/verse-view';
import type { I18n } from '@/core/text/i18n';
import { useDockSpace } from '@/src/player/dock/Panel';
import { quran } from '@/src/player/quran';
import { quranText } from '@/src/quran/text';
import { settings } from '@/src/state/settings';
import { toast } from '@/src/state/toast';
import { useReducedMotion } from '@/src/ui/display';
import { useI18n } from '@/src/ui/i18n';
import { useLayout, useSides } from '@/src/ui/layout';
import type { ReaderText } from '../use-reader-text';
import type { Meaning } from './Block';
import { VerseMode } from './VerseMode';

type Props = { reader: Reader; state: ReaderState; text: ReaderText; inPane: boolean };

const MAX_COLUMN_WIDTH = 860;

/** Gives the list of verses its texts, what is playing, and what a touch does. */
export function SurahVerses({ reader, state, text, inPane }: Props) {
  const { place, cursor, visit, followState } = state;
  const { surah } = place;
  const { choices, texts } = text;
  const i18n = useI18n();
  const { top, bottom } = useSafeAreaInsets();
  const { column } = useSides();
  const layout = useLayout();
  const dock = useDockSpace();
  const reducedMotion = useReducedMotion();
  const heard = useHeard(surah);

  const view = useMemo(() => readingView(texts, surah, choices, i18n), [texts, surah, choices, i18n]);
  const peek = useMemo(() => meaningsOf(surah, choices), [surah, choices]);
  const handlers = useMemo(() => handlersOf(reader, i18n), [reader, i18n]);
  if (!view) return null;
  return (
    <View style={[styles.verses, { marginLeft: inPane ? 0 : column.left, marginRight: column.right }]}>
      <VerseMode
        view={view}
        settings={choices}
        i18n={i18n}
        anchor={state.anchor}
        cursor={cursor.surah === surah ? cursor.ayah : 0}
        heard={heard}
        following={heard.isPlaying && followState === 'along'}
        basmalaHeard={heard.basmala}
        peek={peek}
        meaningShown={translationInUse(choices) !== 'off'}
        reducedMotion={reducedMotion}
        top={top + READER_BAR + READER_BAR_FADE + (visit ? VISIT_BANNER : 0)}
        bottom={bottom + dock + 26}
        pad={layout.readingPad(MAX_COLUMN_WIDTH)}
        width={layout.width}
        handlers={handlers}
        onSettle={(ayah, far) => reader.settle({ surah, ayah }, far)}
        registerScroll={reader.registerScroll}
        onNext={() => reader.openSurah(surah + 1)}
      />
    </View>
  );
}

/** What is playing of a surah. */
function useHeard(surah: number) {
  const followsWords = settings.use(({ quran: { followWords } }) => followWords);
  return quran.use(({ player }) => {
    const here = isActive(player) && player.surah === surah;
    const spoken = here && player.voice === 'translation';
    return {
      ayah: here ? player.ayah : 0,
      word: here && !spoken && followsWords ? player.word : 0,
      spoken,
      isPlaying: here && player.status === 'playing',
      basmala: here && player.prelude === 'basmala',
    };
  });
}

/** The transliteration and translation of an ayah, also if they are switched off. */
function meaningsOf(surah: number, choices: Settings): (ayah: number) => Meaning {
  const translit = transliterationInUse(choices);
  const translation = meaningTranslation(choices);
  return (ayah) => ({
    translit: translit === 'off' ? '' : quranText.ayah(translit, surah, ayah),
    translitDir: layerDir(translit),
    translation: quranText.ayah(translation, surah, ayah),
    translationDir: layerDir(translation),
  });
}

function handlersOf(reader: Reader, i18n: I18n) {
  const at = (ayah: number) => ({ surah: reader.read().place.surah, ayah });
  return {
    tap: (ayah: number, asksMeaning: boolean) => reader.tap(at(ayah), asksMeaning).more,
    hold: (ayah: number) => reader.hold(at(ayah)),
    play: (ayah: number) => reader.playFrom(at(ayah)),
    save: (ayah: number) => toast(markAyah(settings, at(ayah), new Date(), i18n)),
    note: (ayah: number) => reader.open({ kind: 'note', ...at(ayah) }),
    say: toast,
  };
}

const styles = StyleSheet.create({ verses: { flex: 1 } });
