import { type ComponentRef, memo, type ReactNode, useLayoutEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import type { Settings } from '@/core/document/document';
import { noteKey } from '@/core/document/reading';
import type { VerticalSpan } from '@/core/reader/verse-list';
import type { SurahView, VerseAyahView } from '@/core/reader/verse-view';
import type { I18n } from '@/core/text/i18n';
import { Block, type Meaning, type VerseHandlers } from './Block';
import type { RowGroup, Rows } from './use-rows';

/** The ayah that is playing, or 0, and the number of the playing word, or 0. */
export type Heard = { ayah: number; word: number; spoken: boolean };

type Props = RowGroup & {
  view: SurahView;
  settings: Settings;
  i18n: I18n;
  elements: Rows['elements'];
  meaningOf: (verse: VerseAyahView) => Meaning | null;
  handlers: VerseHandlers;
  cursor: number;
  heard: Heard;
  saved: ReadonlySet<string>;
  onLit?: (span: VerticalSpan) => void;
};

/** Some ayahs of the list. Memoised, so that only their group is drawn again when a word is highlighted. */
export const AyahRows = memo(
  ({ from, to, view, settings, elements, meaningOf, cursor, heard, saved, onLit, ...props }: Props) =>
    view.ayahs.slice(from - 1, to).map((verse) => {
      const { ayah } = verse;
      const key = noteKey(view.surah, ayah);
      const isHeard = ayah === heard.ayah;
      return (
        <Row key={ayah} ayah={ayah} elements={elements}>
          <Block
            {...props}
            view={view}
            verse={verse}
            meaning={meaningOf(verse)}
            settings={settings}
            cursor={ayah === cursor}
            heard={isHeard}
            word={isHeard ? heard.word : 0}
            spoken={isHeard && heard.spoken}
            saved={saved.has(key)}
            noted={Boolean(settings.quran.notes[key])}
            onLit={isHeard ? onLit : undefined}
          />
        </Row>
      );
    }),
);

type RowProps = { ayah: number; elements: Rows['elements']; children: ReactNode };

/** Keeps the last size of a row that is off the screen instead of laying it out. */
function Row({ ayah, elements, children }: RowProps) {
  const box = useRef<ComponentRef<typeof View>>(null);
  useLayoutEffect(() => {
    elements.set(ayah, box.current as unknown as Element);
    return () => void elements.delete(ayah);
  }, [ayah, elements]);
  return (
    <View ref={box} collapsable={false} style={styles.row}>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { contentVisibility: 'auto', containIntrinsicSize: 'auto 240px' } as object,
});
