import type { ComponentProps } from 'react';
import { View, type ViewProps } from 'react-native';
import { css, cubicBezier } from 'react-native-reanimated';
import { CALENDAR_TURN_MS, calendarTurnStart, type TurnFrom } from '@/core/stage/calendar-motion';
import { Layer } from '../pieces';
import type { Shift } from '../world-frame';

/** A part of the calendar. On the stage it moves with its world, elsewhere it stands still. */
export const MonthPart = ({
  shift,
  depth,
  ...view
}: ViewProps & { shift?: Shift; depth: ComponentProps<typeof Layer>['depth'] }) =>
  shift ? <Layer shift={shift} depth={depth} {...view} /> : <View {...view} />;

const FADE_MS = 200;

// An animation starts again only under another name, so each has two names that take turns.
const slides = (from: TurnFrom, reducedMotion: boolean) => {
  const { x, opacity } = calendarTurnStart(from, reducedMotion);
  const make = () =>
    css.keyframes({
      from: { opacity, transform: [{ translateX: x }] },
      to: { opacity: 1, transform: [{ translateX: 0 }] },
    });
  return [make(), make()] as const;
};
const SLIDES = {
  left: slides('left', false),
  right: slides('right', false),
  reducedMotion: slides('right', true),
};

/** The style that slides in a new month: for all parts that move with it. */
export const monthSlide = (
  { turns, cameFrom }: { turns: number; cameFrom: TurnFrom },
  reducedMotion: boolean,
) =>
  cameFrom && {
    animationName: SLIDES[reducedMotion ? 'reducedMotion' : cameFrom][turns % 2],
    animationDuration: reducedMotion ? FADE_MS : CALENDAR_TURN_MS,
    animationTimingFunction: cubicBezier(0, 0, 0.58, 1),
  };

export type MonthSlide = ReturnType<typeof monthSlide>;
