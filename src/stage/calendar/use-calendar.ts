import { useEffect, useMemo, useState } from 'react';
import type { CivilDate } from '@/core/prayer/civil-date';
import { CALENDAR_MONTH_LIMIT } from '@/core/stage/calendar';
import { CALENDAR_PEEK_MS, calendarTurnFrom, type TurnFrom } from '@/core/stage/calendar-motion';
import { useTimer } from '@/src/ui/use-timer';

type Month = {
  /** Months from the current one. */
  offset: number;
  /** The side from which it came in. */
  cameFrom: TurnFrom;
  /** How often the month has been changed. */
  turns: number;
};

/** What a calendar on the screen shows at present. */
export type CalendarState = Month & {
  showMonth: (offset: number) => void;
  /** The day whose Moon is shown instead of tonight's, for a while. */
  peek: CivilDate | null;
  togglePeek: (day: CivilDate) => void;
  isSightingOpen: boolean;
  openSighting: () => void;
  closeSighting: () => void;
};

const NOW: Month = { offset: 0, cameFrom: null, turns: 0 };

/** Holds the calendar's month and its Moon. Out of view it goes back to the current month and tonight's Moon. */
export function useCalendarState(inView = true): CalendarState {
  const [month, setMonth] = useState(NOW);
  const [peek, setPeek] = useState<CivilDate | null>(null);
  const [isSightingOpen, setSightingOpen] = useState(false);
  const timer = useTimer();

  const actions = useMemo(() => {
    const startPeekTimer = (day: CivilDate | null) => {
      if (day) timer.start(CALENDAR_PEEK_MS, () => setPeek(null));
      else timer.stop();
    };
    return {
      showMonth: (wanted: number) => {
        const offset = Math.max(-CALENDAR_MONTH_LIMIT, Math.min(CALENDAR_MONTH_LIMIT, Math.round(wanted)));
        startPeekTimer(null);
        setPeek(null);
        setMonth((now) =>
          now.offset === offset
            ? now
            : { offset, cameFrom: calendarTurnFrom(now.offset, offset), turns: now.turns + 1 },
        );
      },
      togglePeek: (day: CivilDate) =>
        setPeek((now) => {
          const next = now === day ? null : day;
          startPeekTimer(next);
          return next;
        }),
      openSighting: () => setSightingOpen(true),
      closeSighting: () => setSightingOpen(false),
    };
  }, [timer]);

  useEffect(() => {
    if (inView) return;
    timer.stop();
    setPeek(null);
    setSightingOpen(false);
    setMonth((now) => (now.offset === 0 && !now.cameFrom ? now : { ...NOW, turns: now.turns + 1 }));
  }, [inView, timer]);

  return useMemo(
    () => ({ ...month, ...actions, peek, isSightingOpen }),
    [month, actions, peek, isSightingOpen],
  );
}
