import { useEffect, useState } from 'react';
import type { GestureResponderEvent, ViewProps } from 'react-native';
import { pointOf, stampOf } from './Tap';
import { useLayoutOnChange } from './use-on-change';

const SETTLES_MS = 350;
/** The taps of a double tap are closer than this, in px. */
const DOUBLE_TAP_SLOP = 50;

const NO_TOUCH = { x: Number.NaN, y: Number.NaN, stamp: Number.NaN };
let lastTouch = NO_TOUCH;

const touchOf = (event: GestureResponderEvent) => ({ ...pointOf(event), stamp: stampOf(event) });

/** Props for the view around the whole app, by which the guards know where the user has tapped. */
export const touchWatcher: ViewProps = {
  onTouchStart: (event) => {
    lastTouch = touchOf(event);
  },
};

/**
 * Props for a view that for a moment after one of the values has changed ignores taps where the last one was: the second tap
 * of a double tap would press what has come under the finger. Ignores them at first as well, unless the view is
 * `settledAtFirst`. Taps elsewhere, drags, mice, keys and screen readers aren't held up.
 */
export function useSecondTapGuard(values: readonly unknown[], settledAtFirst = false): ViewProps {
  const [guard] = useState(() => makeGuard(settledAtFirst ? values : null));
  useLayoutOnChange(values, () => guard.show(values));
  return guard.props;
}

/**
 * False for a moment after `what` has changed. For the few questions and steps that a double click or the Back button
 * must not answer either: disable them meanwhile.
 */
export function useSettled(what: string): boolean {
  const [settled, setSettled] = useState<string>();
  useEffect(() => {
    const soon = setTimeout(() => setSettled(what), SETTLES_MS);
    return () => clearTimeout(soon);
  }, [what]);
  return settled === what;
}

function makeGuard(first: readonly unknown[] | null) {
  let shown = first;
  let changedAt = Number.NEGATIVE_INFINITY;
  let firstTap = NO_TOUCH;
  const ignores = (event: GestureResponderEvent) => {
    const { x, y, stamp } = touchOf(event);
    const isNear = Math.hypot(x - firstTap.x, y - firstTap.y) < DOUBLE_TAP_SLOP;
    const isSecond = stamp - firstTap.stamp < SETTLES_MS; // also if the busy app hears of it late
    return isNear && (isSecond || performance.now() - changedAt < SETTLES_MS);
  };
  let beganIgnored = false;
  const props: ViewProps = {
    onTouchStart: (event) => {
      beganIgnored = ignores(event);
    },
    // Keeps the touch from all buttons. The view doesn't take it either: Android would then not let the user scroll.
    onStartShouldSetResponderCapture: (event) => {
      const byMouse = 'type' in event.nativeEvent && event.nativeEvent.type === 'mousedown';
      if (!byMouse && ignores(event)) event.stopPropagation();
      return false;
    },
    // Cancels the browser's click, and tells `Tap`, which listens to the touch itself.
    onTouchEndCapture: (event) => {
      if ((beganIgnored || ignores(event)) && event.cancelable !== false) event.preventDefault();
    },
  };
  return {
    props,
    show: (values: readonly unknown[]) => {
      if (shown?.every((value, at) => value === values[at])) return;
      shown = values;
      firstTap = lastTouch;
      const changed = () => {
        changedAt = performance.now();
      };
      changed();
      setTimeout(changed); // a slow phone that is still busy with the change answers the second tap late
    },
  };
}
