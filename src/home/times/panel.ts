import { StyleSheet } from 'react-native';
import type { DayPage, DayPagesView } from '@/core/home/day-pages';
import { COLUMN_GAP, type TimesColumns } from '@/core/home/times-columns';
import type { NightSpan } from '@/core/prayer/context';

/** What the panel's buttons do. */
export type TimesHandlers = {
  onFold: () => void;
  onMasjid: () => void;
  onPlace: () => void;
  /** Checks where the phone is now. */
  onLocate: () => void;
  onSound: (rowId: string) => void;
  onQiyam: (night: NightSpan) => void;
  onCalc: () => void;
  onRailIqamah: (on: boolean) => void;
  onNoIqamah: () => void;
  onFastAction?: () => void;
};

export type TimesTexts = {
  /** All but the days' rows, one of which changes every minute. */
  view: Omit<DayPagesView, 'pages'> & { days: Pick<DayPage, 'offset' | 'label' | 'dates'>[] };
  /** "" for none. */
  masjidLine: string;
  placeLine: string;
  /** Whether the timetable's source is shown as a warning. */
  sourceAmber: boolean;
  tablet: boolean;
};

/** What all parts of the panel share. It stays the same while the user turns the days, so that they don't re-render. */
export type TimesPanel = TimesTexts & {
  compact: boolean;
  columns: TimesColumns;
  handlers: Required<TimesHandlers>;
  /** Whether the fasting band has an action. */
  hasFastAction: boolean;
  showDay: (page: number) => void;
};

/** The columns of the rows, and of the headings over them. */
export const column = StyleSheet.create({
  time: { marginStart: COLUMN_GAP, flexShrink: 0 },
  sound: { width: 40, height: 40, marginStart: 4, alignItems: 'center', justifyContent: 'center' },
});

/** The width of the adhan's icon, with its margin. */
export const SOUND_ROOM = 44;

/** The side inset of the scrolling content. */
export const LIST_PAD = 18;

export const PANEL = '#05141e';
export const FAINT_LINE = 'rgba(246, 236, 216, 0.12)';
export const GOLD_EDGE = 'rgba(245, 194, 124, 0.45)';
export const GOLD_FILL = 'rgba(245, 194, 124, 0.09)';
export const AMBER = '#f0b45a';
