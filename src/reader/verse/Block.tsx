import { type ComponentRef, memo, useEffect, useMemo, useRef } from 'react';
import { Pressable, StyleSheet, type TextStyle, View } from 'react-native';
import type { Settings } from '@/core/document/document';
import { ayahStarts, opensQuarter, quarterSay, rukuMark, sajdahSay } from '@/core/quran/signs';
import type { VerticalSpan } from '@/core/reader/verse-list';
import type { SurahView, VerseAyahView } from '@/core/reader/verse-view';
import { verseWords } from '@/core/reader/verse-words';
import type { I18n } from '@/core/text/i18n';
import { arabicText } from '@/src/platform/arabic-text';
import { Text } from '@/src/platform/text';
import { toggleProps } from '@/src/platform/toggle-props';
import { MUSHAF_FONT, SCRIPT_FACES, TAJWEED_FONT } from '@/src/quran/fonts';
import { ink } from '@/src/quran/inks';
import { RukuMark, SajdahChip, StartChip } from '@/src/quran/Signs';
import { quranText } from '@/src/quran/text';
import { Icon, type IconName } from '@/src/ui/icons/Icon';
import { text } from '@/src/ui/text-styles';
import { color, font, tabular } from '@/src/ui/theme';
import { directionStyle } from '../direction-style';
import { ArabicFlow, type Sign } from './ArabicFlow';
import { NativeFlow } from './NativeFlow';

/** What is shown under the Arabic: the chosen texts, or those that a tap has opened. */
export type Meaning = Pick<VerseAyahView, 'translit' | 'translitDir' | 'translation' | 'translationDir'>;

/** What the user can do with an ayah. */
export type VerseHandlers = {
  /** `asksMeaning` on its Arabic words. */
  tap: (ayah: number, asksMeaning: boolean) => void;
  hold: (ayah: number) => void;
  play: (ayah: number) => void;
  save: (ayah: number) => void;
  note: (ayah: number) => void;
  say: (text: string) => void;
};

type Props = {
  view: Pick<SurahView, 'surah' | 'arabicFont'>;
  verse: VerseAyahView;
  meaning: Meaning | null;
  settings: Settings;
  i18n: I18n;
  handlers: VerseHandlers;
  cursor: boolean;
  heard: boolean;
  /** The number of the playing word in recitations, or 0. */
  word: number;
  /** The player reads the translation. */
  spoken: boolean;
  saved: boolean;
  noted: boolean;
  /** Called with the screen position of the playing line or translation. */
  onLit?: (span: VerticalSpan) => void;
};

/** One ayah with its marks, texts and buttons. */
export const Block = memo((props: Props) => {
  const { view, verse, meaning, settings, i18n, handlers, cursor, heard, word, spoken, saved, noted } = props;
  const { surah } = view;
  const { ayah } = verse;
  const { t } = i18n;
  const { sizes } = settings.quran;
  const onLit = props.onLit;

  const { words, mark } = useMemo(
    () => verseWords(quranText, view, verse, settings, i18n),
    [view, verse, settings, i18n],
  );
  const signs = useMemo(() => signsOf(surah, ayah, i18n), [surah, ayah, i18n]);
  const face = FACES[view.arabicFont] ?? FACES[''];
  const indopak = view.arabicFont === 'indopak';
  const coloured = words.some(({ runs }) => runs);
  const arabic = useMemo<TextStyle>(
    () => ({
      ...styles.arabic,
      fontFamily: coloured ? TAJWEED_FONT : face.family,
      fontSize: sizes.arabic,
      lineHeight: Math.round(sizes.arabic * face.leading),
    }),
    [coloured, face, sizes.arabic],
  );
  const [lead, tail] = useMemo(() => {
    const marks = { fontFamily: view.arabicFont ? MUSHAF_FONT : font.arabic, color: color.gold };
    const lead: Sign[] = [];
    if (signs.quarter && !indopak)
      lead.push({
        text: '۞ ',
        style: { fontFamily: font.arabic, color: color.gold },
        onPress: () => handlers.say(signs.quarter),
      });
    const tail: Sign[] = [];
    if (signs.sajdah && !indopak)
      tail.push({
        text: ' ۩',
        style: { ...marks, color: color.aqua },
        onPress: () => handlers.say(signs.sajdah),
      });
    if (mark) tail.push({ text: `\u00a0${mark}`, style: marks });
    return [lead, tail];
  }, [signs, mark, view.arabicFont, indopak, handlers]);

  const Flow = arabicText && settings.quran.nativeText ? NativeFlow : ArabicFlow;
  const spokenText = meaning?.translation || verse.translation || verse.arabic;
  return (
    <Pressable
      testID={`verse.${ayah}`}
      role="article"
      aria-label={[`${i18n.number(ayah)}. ${spokenText}`, signs.sajdah].filter(Boolean).join('. ')}
      onPress={() => handlers.tap(ayah, false)}
      onLongPress={() => handlers.hold(ayah)}
      style={[styles.block, cursor && styles.cursor, heard && styles.heard]}
    >
      <View style={styles.head}>
        <Text style={styles.number}>{i18n.number(ayah)}</Text>
        <View style={styles.chips}>
          {signs.starts.map(({ kind, label, say }) => (
            <StartChip
              key={kind}
              label={label}
              tone={kind}
              accessibilityLabel={say}
              onPress={() => handlers.say(say)}
            />
          ))}
          {noted && (
            <StartChip
              label={t('reader.note.chip')}
              tone="note"
              accessibilityLabel={t('reader.act.yourNote')}
              onPress={() => handlers.note(ayah)}
            />
          )}
        </View>
        <Tool icon="play" label={t('reader.verse.play')} onPress={() => handlers.play(ayah)} />
        <Tool
          icon={saved ? 'bookmarkOn' : 'bookmark'}
          label={t('reader.verse.save')}
          on={saved}
          onPress={() => handlers.save(ayah)}
        />
        <Tool icon="more" label={t('reader.verse.more')} onPress={() => handlers.hold(ayah)} />
      </View>

      <Flow
        words={words}
        word={heard ? word : 0}
        style={arabic}
        lead={lead}
        tail={tail}
        onPress={() => handlers.tap(ayah, true)}
        onLongPress={() => handlers.hold(ayah)}
        onLit={spoken ? undefined : onLit}
      />

      {(signs.sajdah || signs.ruku) && (
        <View style={styles.signs}>
          {signs.sajdah !== '' && (
            <SajdahChip
              label={t('reader.sajdah')}
              say={signs.sajdah}
              size={sizes.arabic}
              onSay={handlers.say}
            />
          )}
          {signs.ruku && <RukuMark mark={signs.ruku} size={sizes.arabic} onSay={handlers.say} />}
        </View>
      )}

      {meaning?.translit ? (
        <Text style={[lines(sizes.translit), styles.translit, { writingDirection: meaning.translitDir }]}>
          {meaning.translit}
        </Text>
      ) : null}
      {meaning?.translation ? (
        <Translation
          {...meaning}
          size={sizes.translation}
          spoken={spoken}
          onLit={spoken ? onLit : undefined}
        />
      ) : null}
    </Pressable>
  );
});

function signsOf(surah: number, ayah: number, i18n: I18n) {
  return {
    starts: ayahStarts(surah, ayah, i18n),
    quarter: opensQuarter(surah, ayah) ? quarterSay(surah, ayah, i18n) : '',
    sajdah: sajdahSay(surah, ayah, i18n),
    ruku: rukuMark(surah, ayah, i18n),
  };
}

type ToolProps = { icon: IconName; label: string; on?: boolean; onPress: () => void };

const Tool = ({ icon, label, on, onPress }: ToolProps) => (
  <Pressable
    role="button"
    aria-label={label}
    {...toggleProps(on)}
    hitSlop={4}
    onPress={onPress}
    style={styles.tool}
  >
    <Icon name={icon} size={19} color={on ? color.gold : color.cream3} />
  </Pressable>
);

type TranslationProps = Pick<Meaning, 'translation' | 'translationDir'> & {
  size: number;
  spoken: boolean;
  onLit?: (span: VerticalSpan) => void;
};

function Translation({ translation, translationDir, size, spoken, onLit }: TranslationProps) {
  const box = useRef<ComponentRef<typeof View>>(null);
  useEffect(() => {
    const place = (box.current as unknown as Element | null)?.getBoundingClientRect?.();
    if (onLit && place?.height) onLit(place);
  }, [onLit]);
  return (
    <View ref={box}>
      <Text
        style={[
          styles.translation,
          lines(size),
          directionStyle(translationDir, size),
          spoken && styles.spoken,
        ]}
      >
        {translation}
      </Text>
    </View>
  );
}

const lines = (fontSize: number) => ({ fontSize, lineHeight: Math.round(fontSize * 1.45) });

const FACES: Record<string, { family: string; leading: number }> = {
  ...SCRIPT_FACES,
  '': { family: font.arabic, leading: 1.95 },
};

const styles = StyleSheet.create({
  block: {
    gap: 8,
    paddingTop: 10,
    paddingBottom: 18,
    paddingHorizontal: 12,
    borderLeftWidth: 3,
    borderLeftColor: 'transparent',
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: color.hairline,
  },
  cursor: { backgroundColor: ink.bed, borderBottomColor: 'transparent' },
  heard: { borderLeftColor: color.aqua },
  head: { flexDirection: 'row', alignItems: 'center', gap: 2, minHeight: 36 },
  number: {
    ...tabular,
    minWidth: 26,
    fontFamily: font.ui,
    fontSize: 12,
    color: color.cream3,
  },
  chips: { flex: 1, flexDirection: 'row', flexWrap: 'wrap', gap: 5 },
  tool: { width: 36, height: 36, alignItems: 'center', justifyContent: 'center' },
  arabic: { color: color.cream, textAlign: 'right', writingDirection: 'rtl' },
  signs: { flexDirection: 'row-reverse', alignItems: 'center', gap: 8, alignSelf: 'flex-end' },
  translit: { fontFamily: font.text, color: color.cream3 },
  translation: { ...text.body },
  spoken: { color: color.aqua },
});
