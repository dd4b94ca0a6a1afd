import { useCallback, useContext, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { calendarFastView } from '@/core/companion/fast-day';
import type { CivilDate } from '@/core/prayer/civil-date';
import type { CalendarCell } from '@/core/stage/calendar';
import { calendarFilled } from '@/core/stage/calendar-fit';
import { Text } from '@/src/platform/text';
import { goBackOrHome } from '@/src/state/openers';
import { person } from '@/src/state/records';
import { useView } from '@/src/state/use-view';
import { TextLink } from '@/src/ui/controls/TextLink';
import { useReducedMotion } from '@/src/ui/display';
import { Glass } from '@/src/ui/Glass';
import { useI18n } from '@/src/ui/i18n';
import { useLayout } from '@/src/ui/layout';
import { PAGE_WIDTH, page } from '@/src/ui/page';
import { text } from '@/src/ui/text-styles';
import { tabular } from '@/src/ui/theme';
import { StageText } from '../pieces';
import { Scene } from '../Scene';
import { moonLabel, useMoon } from './CalendarGround';
import { MarksLegend } from './CellMarks';
import { DaySheet } from './day-sheet';
import { MonthEvents } from './MonthEvents';
import { MonthGrid } from './MonthGrid';
import { MonthHeading } from './MonthHeading';
import { MoonDisc } from './MoonDisc';
import { MoonSightingSheet } from './MoonSightingSheet';
import { monthSlide } from './pieces';
import { SightingLine } from './SightingLine';
import { type CalendarState, useCalendarState } from './use-calendar';
import { useMarks } from './use-marks';
import { type Month, monthOf, useCellLabel } from './use-month';

/** The calendar's own screen: a month with its events, and the Moon of each evening. */
export function CalendarScreen() {
  const calendar = useCalendarState();
  const { bottom } = useSafeAreaInsets();
  const view = useView(
    (...moment) => {
      try {
        return monthOf(calendar.offset, ...moment);
      } catch {
        return null; // a calendar of the phone that gives no such month
      }
    },
    [calendar.offset],
  );
  return (
    <View style={styles.screen}>
      <Scene dim />
      {view ? (
        <ScrollView
          testID="calendar"
          contentContainerStyle={[page, styles.content, { paddingBottom: 40 + bottom }]}
        >
          <MonthPage calendar={calendar} {...view} />
        </ScrollView>
      ) : (
        <Unavailable {...calendar} />
      )}
      <MoonSightingSheet open={calendar.isSightingOpen} onClose={calendar.closeSighting} />
    </View>
  );
}

const MOON = { size: 84, top: 14, right: 8 };
/** The room that the Moon takes in the heading. */
const MOON_ROOM = { end: MOON.size + 16, above: MOON.size - 4 };
/** From this width on, days and texts are larger. */
const WIDE = 600;

function MonthPage({ calendar, month, heading }: Month & { calendar: CalendarState }) {
  const i18n = useI18n();
  const reducedMotion = useReducedMotion();
  const { width } = useLayout();
  const wide = width >= WIDE;
  const moon = useMoon(calendar.peek);
  const { marks, legend } = useMarks(month);
  const fasts = useFasts(month);
  const [openDay, setOpenDay] = useState<CivilDate | null>(null);
  const FastSheet = useContext(DaySheet);
  const labelOf = useCellLabel();
  const labelWithFasts = useCallback(
    (cell: CalendarCell) => {
      const kept = marks[cell.date]?.kept && i18n.t('fast.calendar.keptChoice');
      const more = cell.classes.includes('out') ? [] : [fasts[cell.date], kept];
      return [labelOf(cell), ...more].filter(Boolean).join(', ');
    },
    [labelOf, marks, fasts, i18n],
  );
  const { togglePeek } = calendar;
  const press = useCallback(
    (day: CivilDate) => {
      togglePeek(day);
      if (fasts[day]) setOpenDay(day);
    },
    [togglePeek, fasts],
  );
  const slide = monthSlide(calendar, reducedMotion);
  return (
    <>
      <View style={styles.month}>
        {moon.label && (
          <StageText
            testID="calendar.moonLabel"
            numberOfLines={1}
            maxFontSizeMultiplier={1.3}
            style={[moonLabel, { top: 0, right: MOON.right }]}
          >
            {moon.label.toUpperCase()}
          </StageText>
        )}
        <MoonDisc
          testID="calendar.moon"
          elongation={moon.elongation}
          turned={moon.turned}
          size={MOON.size}
          reducedMotion={reducedMotion}
          style={[styles.moon, MOON]}
        />
        <MonthHeading
          month={month}
          {...heading}
          slide={slide}
          onGo={calendar.showMonth}
          tablet={wide}
          moonRoom={{ ...MOON_ROOM, room: Math.min(width, PAGE_WIDTH) - 32 - MOON_ROOM.end - 8 }}
        />
        <View style={styles.grid}>
          <MonthGrid
            month={month}
            cell={calendarFilled(wide ? 56 : 44, month.cells.length / 7)}
            big={wide}
            tablet={wide}
            slide={slide}
            peek={calendar.peek}
            onDate={press}
            labelOf={labelWithFasts}
            marks={marks}
            hint={i18n.t('calendar.moon.hint')}
          />
          <MarksLegend lines={legend} kept={Object.values(marks).some(({ kept }) => kept)} />
        </View>
        <SightingLine line={month.sighting} onPress={calendar.openSighting} />
      </View>
      {month.showToday && (
        <Glass strip style={styles.today}>
          <Text style={[text.cardTitle, tabular]}>{month.today.title}</Text>
          <Text style={[text.detail, styles.civil]}>{month.today.gregorian}</Text>
        </Glass>
      )}
      {month.events.length > 0 && <MonthEvents month={month} slide={slide} tablet={wide} />}
      {FastSheet && openDay && <FastSheet day={openDay} onClose={() => setOpenDay(null)} />}
    </>
  );
}

/** The names of the month's counted fasts, by day. */
function useFasts({ cells }: Month['month']) {
  const records = person.use();
  return useView(
    (now, chosen, i18n) =>
      Object.fromEntries(
        cells.flatMap(({ date, classes }): [CivilDate, string][] => {
          const fast = classes.includes('out') ? null : calendarFastView(date, now, chosen, records, i18n);
          return fast ? [[date, fast.title]] : [];
        }),
      ),
    [cells, records],
  );
}

function Unavailable({ offset, showMonth }: CalendarState) {
  const { t } = useI18n();
  return (
    <View style={[page, styles.unavailable]}>
      <Text style={text.lead}>{t('calendar.unavailable')}</Text>
      {offset !== 0 && <TextLink label={t('calendar.backToToday')} onPress={() => showMonth(0)} />}
      <TextLink label={t('calendar.back')} onPress={goBackOrHome} />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  // Keeps the Moon's label out of the title bar's fade.
  content: { paddingHorizontal: 16, paddingTop: 14, gap: 12 },
  month: { paddingTop: 24 },
  moon: { position: 'absolute' },
  /** The ground keeps the small numbers and the legend readable over a bright sky. */
  grid: { marginTop: 10, paddingTop: 8, backgroundColor: 'rgba(4, 16, 26, 0.5)', borderRadius: 12 },
  today: { paddingVertical: 14, paddingHorizontal: 18 },
  civil: { marginTop: 2 },
  unavailable: { flex: 1, justifyContent: 'center', gap: 8, paddingHorizontal: 24 },
});
