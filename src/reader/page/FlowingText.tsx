import { memo, useMemo, useState } from 'react';
import { Text as PlainText, StyleSheet, type TextStyle, View } from 'react-native';
import { noteKey } from '@/core/document/reading';
import type { AyahBodyView, MushafPageView } from '@/core/quran/page-view';
import { tajweedWords } from '@/core/quran/tajweed';
import { FIT_MIN, type FitSearch, fitNext, fitSize } from '@/core/reader/fit-search';
import { type FitPage, fitKey, PageFits, pageLeading } from '@/core/reader/page-fits';
import type { PageBox } from '@/core/reader/page-room';
import type { VerseWord } from '@/core/reader/verse-words';
import { backgroundTimers } from '@/src/platform/background-timers';
import { useFontScale } from '@/src/platform/font-scale';
import { PressText } from '@/src/platform/press-text';
import { Text } from '@/src/platform/text';
import { ARABIC_TEXT } from '@/src/quran/arabic-props';
import { MUSHAF_FONT, TAJWEED_FONT } from '@/src/quran/fonts';
import { ink } from '@/src/quran/inks';
import { SurahBand } from '@/src/quran/SurahBand';
import { stored } from '@/src/state/stored';
import { color, font } from '@/src/ui/theme';
import { runsOf } from '../verse/ArabicFlow';
import { bedOf, type PageHandlers, type PageMarks } from './marks';

type Props = {
  view: MushafPageView;
  box: PageBox;
  tajweed: boolean;
  tablet: boolean;
  half: boolean;
  marks: PageMarks;
  handlers: PageHandlers;
};

/** `shrunk`: the smallest size is still too large, so the whole text is scaled down. */
type Search = { key: string; fit: FitSearch; looks: number; shrunk?: number };

const keptFits = stored('velmo.reader.fits');
let opened: PageFits | undefined;
const fits = () =>
  (opened ??= new PageFits({
    read: keptFits.read,
    save: (all) => keptFits.update(() => all),
    timers: backgroundTimers,
  }));

/** A page without its own font: its text in the mushaf's font, as large as its frame allows. */
export function FlowingText({ view, box, tajweed, tablet, half, marks, handlers }: Props) {
  const fontScale = useFontScale();
  const { width, height } = box.text;
  const page = useMemo((): FitPage => {
    const bodies = view.portions.flatMap(({ ayahs }) => ayahs.map(({ body }) => body.length));
    const length = bodies.reduce((sum, each) => sum + each, 0);
    return { page: view.page, width, height, length, short: view.short, tajweed, tablet, half, fontScale };
  }, [view, width, height, tajweed, tablet, half, fontScale]);

  const key = fitKey(page);
  const begin = (): Search => ({ key, fit: fits().search(page), looks: 0 });
  const [kept, setSearch] = useState(begin);
  const search = kept.key === key ? kept : begin();
  if (search !== kept) setSearch(search);

  const { fit, looks, shrunk = 1 } = search;
  const size = fitSize(fit);
  const judge = (drawn: number) => {
    const over = drawn - (height - 2);
    if (fit.done) {
      if (over <= 0.5) return;
      if (size > FIT_MIN) setSearch({ key, fit: fits().shrink(page, size), looks: looks + 1 });
      else setSearch({ ...search, shrunk: (height - 2) / drawn });
      return;
    }
    const next = fitNext(fit, over <= 0);
    if (next.done) fits().found(page, next);
    setSearch({ key, fit: next, looks: looks + 1 });
  };

  const letters: TextStyle = {
    fontFamily: tajweed ? TAJWEED_FONT : MUSHAF_FONT,
    fontSize: size,
    lineHeight: size * pageLeading(page),
    textAlign: view.short ? 'center' : 'justify',
  };
  return (
    <View style={[styles.room, { height }]}>
      <View
        // Each size gets a new element, so that `onLayout` is called even if the height stays the same.
        key={`${key}|${looks}`}
        testID={fit.done ? 'reader.page.text' : undefined}
        onLayout={({ nativeEvent }) => judge(nativeEvent.layout.height)}
        style={[!fit.done && styles.unseen, { transform: [{ scale: shrunk }] }]}
      >
        {view.portions.map(({ surah, band, basmala, ayahs }) => (
          <View key={surah}>
            {band !== '' && <SurahBand surah={surah} name={band} size={size * fontScale} room={width} />}
            {basmala !== '' && (
              <Text
                style={[styles.basmala, { fontSize: 0.98 * size, lineHeight: 1.9 * size }]}
                {...ARABIC_TEXT}
              >
                {basmala}
              </Text>
            )}
            <Text style={[styles.text, letters]} {...ARABIC_TEXT}>
              {ayahs.map((ayah) => {
                const ayahKey = noteKey(surah, ayah.ayah);
                return (
                  <PageAyah
                    key={ayahKey}
                    ayah={ayah}
                    plain={!fit.done}
                    size={size * fontScale}
                    word={marks.heard === ayahKey ? marks.word : 0}
                    bed={bedOf(marks, ayahKey, ink.bedHeard)}
                    saved={marks.saved.has(ayahKey)}
                    noted={marks.notes[ayahKey] !== undefined}
                    handlers={handlers}
                  />
                );
              })}
            </Text>
          </View>
        ))}
      </View>
    </View>
  );
}

type AyahProps = {
  ayah: AyahBodyView;
  /** Without colours, while the size is searched. */
  plain: boolean;
  size: number;
  word: number;
  bed?: string;
  saved: boolean;
  noted: boolean;
  handlers: PageHandlers;
};

const PageAyah = memo(({ ayah: view, plain, size, word, bed, saved, noted, handlers }: AyahProps) => {
  const { surah, ayah, sajdah, ruku, quarter, mark } = view;
  const words = useMemo(() => wordsOf(view, plain), [view, plain]);
  const lit = word > 0 ? words.findIndex(({ cue }) => cue === word) : -1;
  return (
    <PressText
      testID={`page.ayah.${noteKey(surah, ayah)}`}
      onPress={() => handlers.tap({ surah, ayah }, false)}
      onLongPress={() => handlers.hold({ surah, ayah })}
      style={[{ backgroundColor: bed }, saved && styles.saved]}
    >
      {quarter && <PlainText style={styles.sign}>{'۞ '}</PlainText>}
      {runsOf(words, lit)}
      {sajdah !== '' && (
        <PressText style={styles.mark} onPress={() => handlers.say(sajdah)}>
          ۩
        </PressText>
      )}
      <PlainText style={styles.mark}>{` ${mark}`}</PlainText>
      {noted && <PlainText style={[styles.noted, { fontSize: 0.7 * size }]}>•</PlainText>}
      {ruku && (
        <PressText style={[styles.sign, { fontSize: 0.52 * size }]} onPress={() => handlers.say(ruku.say)}>
          {' ع'}
        </PressText>
      )}{' '}
    </PressText>
  );
});

function wordsOf({ body, tajweed, cueTokens }: AyahBodyView, plain: boolean): VerseWord[] {
  const runs = tajweed === null || plain ? [] : tajweedWords(tajweed);
  return body.split(' ').map((text, at) => ({ text, runs: runs[at], cue: cueTokens[at] ?? 0 }));
}

const styles = StyleSheet.create({
  room: { justifyContent: 'center' },
  unseen: { opacity: 0 },
  basmala: { fontFamily: MUSHAF_FONT, color: color.cream, textAlign: 'center', writingDirection: 'rtl' },
  // Android puts a justified text's last line to the side where the layout begins.
  text: { color: color.cream, direction: 'rtl', writingDirection: 'rtl' },
  saved: { textDecorationLine: 'underline' },
  sign: { fontFamily: font.arabic, color: color.gold },
  mark: { fontFamily: MUSHAF_FONT, color: color.gold },
  noted: { color: color.aqua },
});
