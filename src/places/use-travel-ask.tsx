import { type ReactNode, useCallback, useRef, useState } from 'react';
import { prayersAt } from '@/core/document/updaters';
import { placeZonesKept, type StillHereQuestion, stillHereAsk, timesMovedAsk } from '@/core/places/travel';
import { stillHereSheet, timesMovedSheet } from '@/core/places/travel-texts';
import { phoneClock } from '@/src/state/phone-clock';
import { device } from '@/src/state/records';
import { useView } from '@/src/state/use-view';
import { useStableValue } from '@/src/ui/use-stable-value';
import { movedThisRun } from './last-move';
import { useLocationAlways } from './location-always';
import { StillHereSheet } from './StillHereSheet';
import { TimesMovedSheet } from './TimesMovedSheet';

export type StillHere = {
  id: 'stillHere';
  question: StillHereQuestion;
  texts: ReturnType<typeof stillHereSheet>;
};
export type TimesMoved = { id: 'timesMoved'; texts: ReturnType<typeof timesMovedSheet> };

type TravelAsk = {
  /** The question that waits, for a chip that opens it. */
  chip: { id: 'stillHere' | 'timesMoved'; text: string } | null;
  open: () => void;
  /** To be placed on the screen of the chip. */
  sheet: ReactNode;
};

export type SheetTurn = { open: boolean; leave: Leave; onGone: () => void };

/** Closes the sheet. `then` runs once it has gone, so that nothing lies over what it opens. */
export type Leave = (then?: () => void) => void;

/** What the user is asked after a journey, one question at a time. */
export function useTravelAsk(): TravelAsk {
  const waiting = useWaitingQuestion();
  const [up, setUp] = useState(false);
  const [open, setOpen] = useState(false);
  const then = useRef<() => void>(undefined);

  // The texts change with the minute. After an answer, the last ones stay while the sheet slides out.
  const shown = useRef(waiting);
  if (!up || (open && waiting?.id === shown.current?.id)) shown.current = waiting;

  const isOpen = useRef(open);
  isOpen.current = open;
  const leave = useCallback<Leave>((next) => {
    if (!isOpen.current) return next?.();
    then.current = next;
    setOpen(false);
  }, []);
  const sheet = {
    open,
    leave,
    onGone: () => {
      setUp(false);
      then.current?.();
      then.current = undefined;
    },
  };
  const question = up ? shown.current : null;
  return {
    // For a new object, the home would render all its worlds again.
    chip: useStableValue(waiting && { id: waiting.id, text: waiting.texts.chip }, [
      waiting?.id,
      waiting?.texts.chip,
    ]),
    open: useCallback(() => {
      setUp(shown.current !== null);
      setOpen(shown.current !== null);
    }, []),
    sheet:
      question &&
      (question.id === 'stillHere' ? (
        <StillHereSheet {...question} {...sheet} />
      ) : (
        <TimesMovedSheet {...question} {...sheet} />
      )),
  };
}

function useWaitingQuestion() {
  const records = device.use();
  const always = useLocationAlways();
  const move = movedThisRun.use();
  const closedPossible = !always?.unavailable;
  return useView(
    (now, settings, i18n): StillHere | TimesMoved | null => {
      const placeZones = placeZonesKept(records, settings.location) ?? [];
      const question = stillHereAsk({ settings, placeZones, phone: phoneClock(now), device: records, now });
      if (question) {
        return { id: 'stillHere', question, texts: stillHereSheet(question, prayersAt(now, settings), i18n) };
      }
      const moved = timesMovedAsk({ settings, moved: move, closedPossible, device: records });
      return moved && { id: 'timesMoved', texts: timesMovedSheet(moved, i18n) };
    },
    [records, move, closedPossible],
  );
}
