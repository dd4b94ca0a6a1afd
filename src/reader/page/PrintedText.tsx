import { memo, useMemo } from 'react';
import { PixelRatio, Pressable, StyleSheet, View } from 'react-native';
import { noteKey } from '@/core/document/reading';
import type { AyahBodyView, MushafPageView } from '@/core/quran/page-view';
import { endSigns, isTextLine, type PrintedPage, setPage, type TextLine } from '@/core/quran/printed-page';
import { SURAHS } from '@/core/quran/surahs';
import { type LineRun, lineView } from '@/core/reader/printed-line';
import { FitText } from '@/src/platform/fit-text';
import { EvenlySpacedWords } from '@/src/platform/spaced-words';
import { ARABIC_LABEL, ENGLISH_LABEL } from '@/src/quran/arabic-props';
import { MUSHAF_FONT } from '@/src/quran/fonts';
import { SurahBand } from '@/src/quran/SurahBand';
import { useI18n } from '@/src/ui/i18n';
import { color } from '@/src/ui/theme';
import { bedOf, type PageHandlers, type PageMarks } from './marks';

type Props = {
  printed: PrintedPage;
  /** The ayahs whose words have other numbers in recitations. */
  uneven: ReadonlySet<string>;
  family: string;
  view: MushafPageView;
  width: number;
  height: number;
  marks: PageMarks;
  handlers: PageHandlers;
};

const RATIO = PixelRatio.get();

/** A page as the mushaf prints it, line by line in its own font. */
export const PrintedText = memo(
  ({ printed, uneven, family, view, width, height, marks, handlers }: Props) => {
    const setting = useMemo(() => setPage(printed, width, height, RATIO), [printed, width, height]);
    const { ayahs, basmala } = useMemo(() => contentOf(view), [view]);
    const ends = useMemo(() => endSigns(printed), [printed]);
    const { size, pitch } = setting;
    if (!(size > 0 && pitch > 0)) return <View />;
    return (
      <View style={[styles.page, { height }]}>
        {printed.lines.map((line, at) => {
          const key = `${at}`;
          if (line === null) return <View key={key} style={{ height: pitch }} />;
          if (isTextLine(line)) {
            const shared = { line, printed, width, uneven, ends, ayahs, family, marks, handlers };
            return <Line key={key} first={at === 0} pitch={pitch} setting={setting} {...shared} />;
          }
          if (line[0] === 's') {
            const [, surah] = line;
            const name = SURAHS[surah - 1]?.arabic ?? '';
            const band = { surah, name, size, height: pitch, room: width };
            return <SurahBand key={key} {...band} style={styles.band} />;
          }
          return (
            <View key={key} testID="reader.page.basmala" style={{ height: pitch }}>
              <FitText
                least={0.8}
                scaleCap={1}
                style={[styles.basmala, { fontSize: 0.92 * size, lineHeight: pitch }]}
              >
                {basmala}
              </FitText>
            </View>
          );
        })}
      </View>
    );
  },
);

function contentOf({ portions }: MushafPageView) {
  const ayahs = new Map<string, AyahBodyView>();
  for (const { ayahs: all } of portions)
    for (const ayah of all) ayahs.set(noteKey(ayah.surah, ayah.ayah), ayah);
  return { ayahs, basmala: portions.find((portion) => portion.basmala)?.basmala ?? '' };
}

type LineProps = Omit<Props, 'view' | 'height'> & {
  line: TextLine;
  first: boolean;
  setting: ReturnType<typeof setPage>;
  pitch: number;
  ends: ReadonlyMap<string, number>;
  ayahs: ReadonlyMap<string, AyahBodyView>;
};

const Line = memo((props: LineProps) => {
  const { line, printed, setting, width, pitch, family, first, uneven, ends, ayahs, marks, handlers } = props;
  const { size, gap, total, glyphs, runs } = useMemo(
    () => lineView(line, printed, setting, width, RATIO),
    [line, printed, setting, width],
  );
  const words = { family, size, gap, color: color.cream, height: pitch, left: (width - total) / 2 };
  return (
    <View style={{ height: pitch }}>
      {/* Android's screen reader reads what lies in a view from left to right, unless the view runs the other way. */}
      <View collapsable={false} style={styles.runs}>
        {runs.map((run, at) => {
          const key = noteKey(run.surah, run.ayah);
          const heard = marks.heard === key;
          return (
            <Run
              key={key}
              run={run}
              body={ayahs.get(key)}
              opens={run.words[0].place === 1 || (first && at === 0)}
              end={ends.get(key)}
              bed={bedOf(marks, key, HEARD)}
              word={heard && !uneven.has(key) ? marks.word : 0}
              saved={marks.saved.has(key)}
              noted={marks.notes[key] !== undefined}
              handlers={handlers}
            />
          );
        })}
      </View>
      <EvenlySpacedWords words={glyphs} width={total} {...words} />
    </View>
  );
});

type RunProps = {
  run: LineRun;
  body?: AyahBodyView;
  /** The first part of the ayah on this page. Screen readers read only this one. */
  opens: boolean;
  /** The place of the sign at its end, or of its last word here. */
  end?: number;
  bed?: string;
  /** The number of the playing word, or 0. */
  word: number;
  saved: boolean;
  noted: boolean;
  handlers: PageHandlers;
};

/** The background behind an ayah's words on a line. Takes their touches. */
const Run = memo(({ run, body, opens, end, bed, word, saved, noted, handlers }: RunProps) => {
  const { t } = useI18n();
  const { surah, ayah, left, width, words } = run;
  const key = noteKey(surah, ayah);
  const lit = word > 0 && words.find(({ place }) => body?.cueTokens[place - 1] === word);
  const last = words.find(({ place }) => place === end);
  const sign = body && (body.sajdah || body.ruku?.say || (body.quarter && body.mark));
  const hold = () => handlers.hold({ surah, ayah });
  return (
    <Pressable
      {...(opens
        ? {
            ...ARABIC_LABEL,
            testID: `page.ayah.${key}`,
            role: 'button',
            'aria-label': body && `${body.body} ${body.mark}`,
            // Android tells a screen reader of no long press by itself.
            accessibilityActions: [{ name: 'longpress', label: t('reader.verse.more') }],
            onAccessibilityAction: hold,
          }
        : { 'aria-hidden': true, tabIndex: -1 })}
      onPress={() => handlers.tap({ surah, ayah }, false)}
      onLongPress={hold}
      style={[styles.run, { left, width, backgroundColor: bed }, saved && styles.saved]}
    >
      {lit && (
        <View testID="page.word" style={[styles.lit, { left: lit.left - left - 3, width: lit.width + 6 }]} />
      )}
      {last && noted && (
        <View
          testID={`reader.note.${key}`}
          style={[styles.note, { left: last.left - left + last.width / 2 - 3 }]}
        />
      )}
      {last && sign && (
        <Pressable
          {...ENGLISH_LABEL}
          testID={`reader.sign.${key}`}
          role="button"
          aria-label={sign}
          onPress={() => handlers.tap({ surah, ayah }, true)}
          onLongPress={hold}
          style={[styles.sign, { left: last.left - left, width: last.width }]}
        />
      )}
    </Pressable>
  );
});

const HEARD = 'rgba(111, 220, 238, 0.1)';

const styles = StyleSheet.create({
  page: { justifyContent: 'center' },
  band: { marginTop: 0, marginBottom: 0 },
  basmala: { fontFamily: MUSHAF_FONT, color: color.cream, textAlign: 'center', writingDirection: 'rtl' },
  runs: { ...StyleSheet.absoluteFill, direction: 'rtl' },
  run: { position: 'absolute', top: 0, bottom: 0 },
  saved: { borderBottomWidth: 1, borderBottomColor: color.goldLine },
  lit: { position: 'absolute', top: 0, bottom: 0, backgroundColor: 'rgba(111, 220, 238, 0.3)' },
  note: { position: 'absolute', top: 1, width: 6, height: 6, borderRadius: 3, backgroundColor: color.aqua },
  sign: { position: 'absolute', top: 0, bottom: 0 },
});
