import { createContext, type PropsWithChildren, useContext, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import {
  CALENDAR_EVENTS_ROOM,
  CALENDAR_GRID_WEEKS,
  calendarFilled,
  calendarFit,
  calendarScrollTo,
} from '@/core/stage/calendar-fit';
import { useI18n } from '@/src/ui/i18n';
import { useSides } from '@/src/ui/layout';
import { WIDE_WIDTH } from '@/src/ui/page';
import type { WorldProps, WorldProviderProps } from '../worlds';
import { CalendarGround, skyMargin, useMoonPlace } from './CalendarGround';
import { MonthEvents } from './MonthEvents';
import { MonthGrid } from './MonthGrid';
import { MonthHeading } from './MonthHeading';
import { MoonSightingSheet } from './MoonSightingSheet';
import { monthSlide } from './pieces';
import { ScrollingMonth } from './ScrollingMonth';
import { SightingLine } from './SightingLine';
import { type CalendarState, useCalendarState } from './use-calendar';
import { useMarks } from './use-marks';
import { useCellLabel, useMonth } from './use-month';
import { useMonthSizes } from './use-month-sizes';

type CalendarValue = CalendarState & { scrolled: boolean; setScrolled: (scrolled: boolean) => void };
const CalendarContext = createContext<CalendarValue | null>(null);

/** Gives the calendar's sky and its words the month and the Moon that they show. */
export function CalendarProvider({ onStage, children }: PropsWithChildren<WorldProviderProps>) {
  const calendar = useCalendarState(onStage);
  const [scrolled, setScrolled] = useState(false);
  const held = useMemo(() => ({ ...calendar, scrolled, setScrolled }), [calendar, scrolled]);
  return <CalendarContext value={held}>{children}</CalendarContext>;
}

function useCalendar() {
  const calendar = useContext(CalendarContext);
  if (!calendar) throw new Error('useCalendar outside of CalendarProvider');
  return calendar;
}

export function CalendarSky({ frame }: WorldProps) {
  const { width, top, tablet, reducedMotion } = frame;
  const { peek, scrolled } = useCalendar();
  const { left } = useSides().column;
  return (
    <CalendarGround
      {...{ width, top, tablet, reducedMotion }}
      isMoonHidden={scrolled}
      peek={peek}
      moonSize={hasRoomForMoon(frame) ? undefined : 0}
      moonRight={isWide(frame) ? width - left - wideMargin(width) - wideColumn(width) : undefined}
    />
  );
}

/** On a tablet that lies on its side the month's name, its Moon and its events are a column beside the days. */
const isWide = ({ tablet, width, height }: WorldProps['frame']) => tablet && width > height;
const wideMargin = (width: number) => skyMargin(width, true, Math.min(width - 56, WIDE_WIDTH));
const wideColumn = (width: number) => Math.round((width - 2 * wideMargin(width)) * COLUMN_SHARE);
const COLUMN_SHARE = 0.4;

/** On an upright stage so low that its month is scrolled, days and buttons would pass over the Moon. */
const hasRoomForMoon = ({ width, height, top, bottom }: WorldProps['frame']) =>
  width > height || height - top - bottom >= 330;

/** A month with its events, as large as the stage allows. */
export function CalendarWorld({ frame }: WorldProps) {
  const { width, height, top, bottom, tablet, shift, reducedMotion } = frame;
  const i18n = useI18n();
  const calendar = useCalendar();
  const { month, heading } = useMonth(calendar.offset);
  const { marks } = useMarks(month);
  const labelOf = useCellLabel();
  const { sizes, line, onHeight } = useMonthSizes(tablet);
  const weeks = month.cells.length / 7;
  const fitFor = (rows: number) =>
    calendarFit(height, top, bottom, CALENDAR_EVENTS_ROOM, rows, tablet, sizes, width > height);
  const sixWeeks = fitFor(CALENDAR_GRID_WEEKS);
  // Every month gets the height of six weeks, so that nothing below it moves. Where that would scroll, it gets its own.
  const fit = sixWeeks.scroll ? fitFor(weeks) : { ...sixWeeks, cell: calendarFilled(sixWeeks.cell, weeks) };
  const wide = isWide(frame);
  const moon = useMoonPlace(width, tablet);
  const { left, right } = useSides().column;
  const margin = wide ? wideMargin(width) : skyMargin(width, tablet);
  const sides = { paddingLeft: margin + left, paddingRight: margin + right };
  const contentWidth = width - sides.paddingLeft - sides.paddingRight;
  const room = height - top - bottom - 6;
  const week = Math.floor(month.cells.findIndex(({ classes }) => classes.includes('today')) / 7);
  const scrollTo = calendarScrollTo(fit, { ...sizes, heading: sizes.heading - line }, week, room);
  const column = wide ? wideColumn(width) : Math.round(contentWidth * COLUMN_SHARE);
  const besideMoon = wide ? moon.size + 8 : Math.max(0, moon.right + moon.size + 8 - sides.paddingRight);
  const slide = monthSlide(calendar, reducedMotion);

  const title = (
    <MonthHeading
      testID="home.calendar.heading"
      month={month}
      {...heading}
      slide={slide}
      onGo={calendar.showMonth}
      tablet={tablet}
      shift={shift}
      onHeight={onHeight.heading}
      moonRoom={
        (fit.beside && !wide) || !hasRoomForMoon(frame)
          ? undefined
          : { end: besideMoon, above: moon.size - 4, room: (wide ? column : contentWidth) - besideMoon - 8 }
      }
    />
  );
  const grid = (
    <MonthGrid
      month={month}
      cell={fit.cell}
      inline={fit.inline}
      big={tablet && !fit.small}
      tablet={tablet}
      slide={slide}
      peek={calendar.peek}
      onDate={calendar.togglePeek}
      labelOf={labelOf}
      marks={marks}
      hint={i18n.t('calendar.moon.hint')}
      shift={shift}
      style={fit.beside ? [styles.fills, !wide && { paddingEnd: besideMoon }] : styles.below}
      onWeekdaysHeight={onHeight.weekdays}
    />
  );
  const sighting = (
    <SightingLine
      line={month.sighting}
      onPress={calendar.openSighting}
      shift={shift}
      onHeight={onHeight.line}
    />
  );
  const events = (
    <MonthEvents
      month={month}
      slide={slide}
      tablet={tablet}
      shift={shift}
      scrolls={!fit.scroll}
      style={(fit.scroll || (fit.beside ? wide : fit.events > 0)) && styles.events}
      onEventHeight={onHeight.event}
    />
  );

  const pieces = fit.beside ? (
    <View
      testID="home.calendar.beside"
      style={[styles.beside, wide && styles.apart, !fit.scroll && { height: room - 24 }]}
    >
      <View style={{ width: column }}>
        {title}
        {sighting}
        {(fit.events > 0 || fit.scroll) && events}
      </View>
      {grid}
    </View>
  ) : (
    <>
      {title}
      {grid}
      {sighting}
      {events}
    </>
  );
  return (
    <>
      {fit.scroll ? (
        <ScrollingMonth
          top={top}
          bottom={bottom + 6}
          sides={sides}
          weekOffset={scrollTo}
          onReachMoon={calendar.setScrolled}
          contentKey={`${width} ${height} ${month.title}`}
        >
          {pieces}
        </ScrollingMonth>
      ) : (
        <View
          pointerEvents="box-none"
          style={[styles.world, sides, { paddingTop: top + 24, paddingBottom: bottom + 6 }]}
        >
          {pieces}
        </View>
      )}
      <MoonSightingSheet open={calendar.isSightingOpen} onClose={calendar.closeSighting} />
    </>
  );
}

const styles = StyleSheet.create({
  fills: { flex: 1 },
  world: { ...StyleSheet.absoluteFill },
  beside: { flexDirection: 'row', gap: 16 },
  apart: { gap: 44 },
  below: { marginTop: 18 },
  events: { marginTop: 8 },
});
