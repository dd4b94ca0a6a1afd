import { memo, type ReactElement, type ReactNode, useDeferredValue } from 'react';
import { StyleSheet, View } from 'react-native';
import { type Columns, LINE_HEIGHT, lineTop, type ReadLine } from '@/core/quran-tab/read-lines';
import type { SavedBookmark } from '@/core/quran-tab/saved';
import type { SurahTabRow } from '@/core/quran-tab/surah-rows';
import type { ReaderPlace } from '@/core/reader/params';
import { JumpRowButton } from '@/src/quran/JumpRowButton';
import { SurahRow } from '@/src/quran/SurahRow';
import { LiveText } from '@/src/ui/LiveRegion';
import { ShelfHeading } from '@/src/ui/ShelfHeading';
import { text } from '@/src/ui/text-styles';
import { JuzCell, NoteRow, SavedRow, SurahCell } from './cells';

type Props = {
  lines: readonly ReadLine[];
  /** The surah that is open beside the list, or 0. */
  current: number;
  large: boolean;
  /** The system's text scale. */
  scale: number;
  columns: Columns;
  handlers: LineHandlers;
  /** Drawn for the line of the kind "page". */
  page: ReactNode;
};

export type LineHandlers = {
  openSurah: (row: SurahTabRow) => void;
  open: (place: ReaderPlace) => void;
  openSaved: (place: ReaderPlace) => void;
  remove: (row: SavedBookmark) => void;
};

/** The lines of the first render. The rest follows right after, while these can be used already. */
const FIRST_LINES = 14;

/** Draws the tab's list, line by line. Only a few lines are in the first render. */
export const ReadLines = memo(({ lines, ...props }: Props) => {
  const drawn = useDeferredValue(lines, lines.slice(0, FIRST_LINES));
  return (
    <View style={{ minHeight: lineTop(lines, lines.length) * props.scale }}>
      {drawn.map((line) => (
        <View key={line.key} style={line.kind in LINE_HEIGHT && { height: heightOf(line) * props.scale }}>
          <ReadingLine line={line} {...props} />
        </View>
      ))}
    </View>
  );
});

const heightOf = ({ kind }: ReadLine) => LINE_HEIGHT[kind as keyof typeof LINE_HEIGHT];

function ReadingLine({
  line,
  current,
  large,
  columns,
  handlers,
  page,
}: Omit<Props, 'lines'> & { line: ReadLine }) {
  switch (line.kind) {
    case 'divider':
      return <ShelfHeading style={styles.divider}>{line.text}</ShelfHeading>;
    case 'empty':
      return <LiveText style={[text.lead, styles.empty]}>{line.text}</LiveText>;
    case 'jump':
      return <JumpRowButton jump={line.jump} onPress={handlers.open} />;
    case 'page':
      return page;
    case 'rows':
      return (
        <Row count={columns.rows}>
          {line.rows.map((row) => (
            <SurahRow
              key={row.number}
              row={row}
              withJuz={line.withJuz}
              large={large}
              current={row.number === current}
              onPress={handlers.openSurah}
            />
          ))}
        </Row>
      );
    case 'saved':
      return (
        <Row count={columns.rows}>
          {line.rows.map((row) => (
            <SavedRow key={row.key} row={row} onPress={handlers.openSaved} onRemove={handlers.remove} />
          ))}
        </Row>
      );
    case 'notes':
      return (
        <Row count={columns.rows}>
          {line.rows.map((row) => (
            <NoteRow key={row.key} row={row} onPress={handlers.openSaved} />
          ))}
        </Row>
      );
    case 'cells':
      return (
        <Grid spans={line.cells.map(({ span }) => span)} count={columns.cells}>
          {line.cells.map(({ item, span }) => (
            <SurahCell
              key={item.number}
              row={item}
              wide={span === 2}
              current={item.number === current}
              onPress={handlers.openSurah}
            />
          ))}
        </Grid>
      );
    case 'juz':
      return (
        <Grid spans={line.cells.map(() => 1)} count={columns.juz}>
          {line.cells.map((cell) => (
            <JuzCell key={cell.juz} cell={cell} onPress={handlers.open} />
          ))}
        </Grid>
      );
  }
}

const Row = ({ count, children }: { count: number; children: ReactElement[] }) =>
  count === 1 ? (
    children
  ) : (
    <View style={styles.row}>
      {children}
      {children.length < count && <View style={{ flex: count - children.length }} />}
    </View>
  );

type GridProps = { spans: readonly number[]; count: number; children: ReactElement[] };

function Grid({ spans, count, children }: GridProps) {
  const free = count - spans.reduce((sum, span) => sum + span, 0);
  return (
    <View style={styles.grid}>
      {children.map((cell, at) => (
        <View key={cell.key} style={[styles.cell, { flex: spans[at] }]}>
          {cell}
        </View>
      ))}
      {free > 0 && <View style={{ flex: free }} />}
    </View>
  );
}

const GAP = 10;

const styles = StyleSheet.create({
  divider: { flex: 1, alignItems: 'flex-end', paddingBottom: 8 },
  empty: { textAlign: 'center', paddingVertical: 28, paddingHorizontal: 20 },
  row: { flex: 1, flexDirection: 'row', columnGap: 32 },
  grid: { flex: 1, flexDirection: 'row', marginHorizontal: -GAP / 2, paddingBottom: GAP },
  // The room between cells is theirs, so that one over two columns ends where the second does.
  cell: { minWidth: 0, paddingHorizontal: GAP / 2 },
});
