import type { Settings } from '@/core/document/document';
import { BOOKMARKS_MAX, type QuranSeg } from '@/core/document/terms';
import type { I18n } from '@/core/text/i18n';
import { searchJumps, searchJuzCells, searchPageJumps, searchSurahRows, type TabJump } from './jumps';
import { type JuzCell, juzCells } from './juz-cells';
import { type SavedBookmark, type SavedNote, savedView, searchSaved } from './saved';
import { type GridCell, gridLines, inColumns, type SurahTabRow, surahGroups } from './surah-rows';

// The lines of the tab's list: a whole segment, or the search results.

export type ReadLine = { key: string } & (
  | { kind: 'divider' | 'empty'; text: string }
  | { kind: 'rows'; withJuz: boolean; rows: SurahTabRow[] }
  | { kind: 'cells'; cells: GridCell<SurahTabRow>[] }
  | { kind: 'juz'; cells: JuzCell[] }
  | { kind: 'page' }
  | { kind: 'saved'; rows: SavedBookmark[] }
  | { kind: 'notes'; rows: SavedNote[] }
  | { kind: 'jump'; jump: TabJump }
);

/** How many items fit side by side, for each kind of line. */
export type Columns = { rows: number; cells: number; juz: number };

type ReadLinesInput = {
  settings: Settings;
  i18n: I18n;
  surahs: readonly SurahTabRow[];
  columns: Columns;
};

export const columnsFor = ({ kind, wide }: { kind: 'phone' | 'tablet'; wide: boolean }): Columns =>
  kind === 'tablet' ? { rows: 2, cells: 4, juz: wide ? 5 : 4 } : { rows: 1, cells: 2, juz: wide ? 5 : 2 };

export const readLines = (query: string, input: ReadLinesInput): ReadLine[] =>
  query.trim() ? foundLines(query.trim(), input) : segmentLines(input);

function segmentLines({ settings, i18n, surahs, columns }: ReadLinesInput): ReadLine[] {
  const { seg, listGrid, bookmarks } = settings.quran;
  if (seg === 'page') return [{ key: 'page', kind: 'page' }];
  if (seg === 'juz') return juzLines(juzCells(settings, i18n), columns);
  if (seg === 'saved') {
    const view = savedView(settings, i18n);
    const lines = savedLines(view, columns);
    if (lines.length === 0) lines.push({ key: 'none', kind: 'empty', text: view.empty });
    if (bookmarks.length >= BOOKMARKS_MAX) {
      const text = i18n.t('qtab.saved.full', { n: i18n.number(BOOKMARKS_MAX) });
      lines.push({ key: 'full', kind: 'empty', text });
    }
    return lines;
  }
  if (!listGrid && columns.rows > 1) return surahLines(surahs, columns, 'r');
  return surahGroups(surahs, i18n).flatMap(({ juz, heading, rows }): ReadLine[] => [
    { key: `d${juz}`, kind: 'divider', text: heading },
    ...(listGrid
      ? gridLines(rows, columns.cells).map(
          (cells): ReadLine => ({ key: `c${cells[0].item.number}`, kind: 'cells', cells }),
        )
      : surahLines(rows, columns, 'r')),
  ]);
}

function foundLines(query: string, { settings, i18n, surahs, columns }: ReadLinesInput): ReadLine[] {
  const { seg } = settings.quran;
  const lines: ReadLine[] = [];
  if (seg === 'page') {
    const juz = searchJumps(query, i18n).filter(({ kind }) => kind === 'juz');
    lines.push(...jumpLines([...searchPageJumps(query, i18n), ...juz]));
  } else {
    const cells = seg === 'juz' ? searchJuzCells(juzCells(settings, i18n), query) : [];
    const hasCell = ({ kind, surah, ayah }: TabJump) =>
      kind === 'juz' && cells.some((cell) => cell.surah === surah && cell.ayah === ayah);
    lines.push(...jumpLines(searchJumps(query, i18n).filter((jump) => !hasCell(jump))));
    lines.push(...juzLines(cells, columns));
    if (seg === 'saved') lines.push(...savedLines(searchSaved(savedView(settings, i18n), query), columns));
    lines.push(...surahLines(searchSurahRows(surahs, query), columns, 'f'));
  }
  return lines.length > 0 ? lines : [{ key: 'none', kind: 'empty', text: i18n.t('qtab.search.none') }];
}

const jumpLines = (jumps: readonly TabJump[]): ReadLine[] =>
  [...new Map(jumps.map((jump) => [jump.key, jump])).values()].map((jump) => ({
    key: jump.key,
    kind: 'jump',
    jump,
  }));

const juzLines = (cells: readonly JuzCell[], columns: Columns): ReadLine[] =>
  inColumns(cells, columns.juz).map((cells) => ({ key: `j${cells[0].juz}`, kind: 'juz', cells }));

/** With a single column the heading above names the juz, so the rows don't. */
const surahLines = (rows: readonly SurahTabRow[], columns: Columns, prefix: 'r' | 'f'): ReadLine[] =>
  inColumns(rows, columns.rows).map((rows) => ({
    key: `${prefix}${rows[0].number}`,
    kind: 'rows',
    withJuz: columns.rows > 1,
    rows,
  }));

function savedLines(
  { bookmarks, notes, notesHeading }: ReturnType<typeof savedView>,
  columns: Columns,
): ReadLine[] {
  const lines = inColumns(bookmarks, columns.rows).map(
    (rows): ReadLine => ({ key: `b${rows[0].key}`, kind: 'saved', rows }),
  );
  if (notes.length === 0) return lines;
  return [
    ...lines,
    { key: 'notes', kind: 'divider', text: notesHeading },
    ...inColumns(notes, columns.rows).map((rows): ReadLine => ({ key: rows[0].key, kind: 'notes', rows })),
  ];
}

// Scrolls the list by the numbers of its surahs or juz

/** How many numbers one chip of the jump row spans. */
export const JUMP_SPAN = 10;

export const jumpSpans = (seg: QuranSeg): [from: number, to: number][] => {
  const count = { surah: 114, juz: 30, page: 0, saved: 0 }[seg];
  return Array.from({ length: Math.ceil(count / JUMP_SPAN) }, (_, at) => [
    at * JUMP_SPAN + 1,
    Math.min(count, (at + 1) * JUMP_SPAN),
  ]);
};

export const spanOf = (number: number) => Math.floor((number - 1) / JUMP_SPAN);

/** The first and the last number on a line, or null for one without any. */
function numbersOn(line: ReadLine): [first: number, last: number] | null {
  if (line.kind === 'rows') return [line.rows[0].number, line.rows[line.rows.length - 1].number];
  if (line.kind === 'cells')
    return [line.cells[0].item.number, line.cells[line.cells.length - 1].item.number];
  if (line.kind === 'juz') return [line.cells[0].juz, line.cells[line.cells.length - 1].juz];
  return null;
}

/** The index of the line with a number, or of the heading right above that line. -1 if there is none. */
export function lineOf(lines: readonly ReadLine[], number: number): number {
  const at = lines.findIndex((line) => {
    const [first, last] = numbersOn(line) ?? [0, -1];
    return first <= number && number <= last;
  });
  return lines[at - 1]?.kind === 'divider' ? at - 1 : at;
}

/** Heights at the phone's normal text size. Other lines are as high as their content. */
export const LINE_HEIGHT = { divider: 44, rows: 72, cells: 134, juz: 158 } as const;

const heightOf = ({ kind }: ReadLine) => (kind in LINE_HEIGHT ? LINE_HEIGHT[kind as 'rows'] : 0);

/** Where a line begins, in px from the top of a list that has only lines from `LINE_HEIGHT`. */
export const lineTop = (lines: readonly ReadLine[], at: number) =>
  lines.slice(0, at).reduce((top, line) => top + heightOf(line), 0);

/** The number of the first visible surah or juz when the list is scrolled to `top`, or 0. */
export function numberAt(lines: readonly ReadLine[], top: number): number {
  let bottom = 0;
  for (const line of lines) {
    bottom += heightOf(line);
    const [first] = numbersOn(line) ?? [0];
    if (first > 0 && bottom > top + heightOf(line) / 2) return first;
  }
  return 0;
}
