import { useEffect, useMemo, useState } from 'react';
import type { CivilDate } from '@/core/prayer/civil-date';
import { CALENDAR_MONTH_LIMIT } from '@/core/stage/calendar';
import { CALENDAR_PEEK_MS, calendarTurnFrom, type TurnFrom } from '@/core/stage/calendar-motion';
import { useTimer } from '@/src/ui/use-timer';

type Month = {
  /** From the current one. */
  offset: number;
  /** The side from which it came, and the number of turns so far. */
  from: TurnFrom;
  turn: number;
};

/** What a calendar on the screen shows at present. */
export type CalendarState = Month & {
  go: (offset: number) => void;
  /** The day whose Moon is shown instead of tonight's, for a while. */
  peek: CivilDate | null;
  tap: (day: CivilDate) => void;
  sighting: boolean;
  openSighting: () => void;
  closeSighting: () => void;
};

const NOW: Month = { offset: 0, from: null, turn: 0 };

/** Out of view it goes back to the current month and tonight's Moon. */
export function useCalendarState(inView = true): CalendarState {
  const [month, setMonth] = useState(NOW);
  const [peek, setPeek] = useState<CivilDate | null>(null);
  const [sighting, setSighting] = useState(false);
  const timer = useTimer();

  const actions = useMemo(() => {
    const show = (day: CivilDate | null) => {
      if (day) timer.start(CALENDAR_PEEK_MS, () => setPeek(null));
      else timer.stop();
    };
    return {
      go: (wanted: number) => {
        const offset = Math.max(-CALENDAR_MONTH_LIMIT, Math.min(CALENDAR_MONTH_LIMIT, Math.round(wanted)));
        show(null);
        setPeek(null);
        setMonth((now) =>
          now.offset === offset
            ? now
            : { offset, from: calendarTurnFrom(now.offset, offset), turn: now.turn + 1 },
        );
      },
      tap: (day: CivilDate) =>
        setPeek((now) => {
          const next = now === day ? null : day;
          show(next);
          return next;
        }),
      openSighting: () => setSighting(true),
      closeSighting: () => setSighting(false),
    };
  }, [timer]);

  useEffect(() => {
    if (inView) return;
    timer.stop();
    setPeek(null);
    setSighting(false);
    setMonth((now) => (now.offset === 0 && !now.from ? now : { ...NOW, turn: now.turn + 1 }));
  }, [inView, timer]);

  return useMemo(() => ({ ...month, ...actions, peek, sighting }), [month, actions, peek, sighting]);
}
