import { useRef, useState } from 'react';
import {
  type GestureResponderEvent,
  Pressable,
  type PressableProps,
  type StyleProp,
  type ViewStyle,
} from 'react-native';
import { isTap, onceGate, type TouchPoint } from '@/core/shell/tap';

type Props = Omit<PressableProps, 'onPress' | 'style'> & {
  onPress: () => void;
  style?: StyleProp<ViewStyle>;
  pressedStyle?: StyleProp<ViewStyle>;
};

/**
 * A button for use inside of a draggable area, where the drag gesture often cancels a press. So it also accepts a short
 * touch without movement, but never fires twice for one tap. If it has other buttons inside, give it another `role`,
 * since buttons can't be nested.
 */
export function Tap({ onPress, style, pressedStyle, ...button }: Props) {
  const start = useRef<TouchPoint | null>(null);
  const [once] = useState(onceGate);
  const fire = (event: GestureResponderEvent) => {
    lastStamp = stampOf(event);
    if (once(Date.now())) onPress();
  };
  return (
    <Pressable
      role="button"
      {...button}
      style={({ pressed }) => [style, pressed && pressedStyle]}
      onTouchStart={(event) => {
        start.current = pointOf(event);
      }}
      onTouchMove={(event) => {
        // A drag that returns to its start is still a drag.
        if (!isTap(start.current, pointOf(event))) start.current = null;
      }}
      onTouchCancel={() => {
        start.current = null;
      }}
      onTouchEnd={(event) => {
        const tapped = !button.disabled && isTap(start.current, pointOf(event));
        start.current = null;
        if (!tapped || event.defaultPrevented || stampOf(event) === lastStamp) return;
        // The browser's click follows, and would hit what the press has opened.
        if (event.cancelable) event.preventDefault();
        fire(event);
      }}
      onPress={fire}
    />
  );
}

/** Time of the last handled touch. An inner button gets it first; the outer one then ignores it. */
let lastStamp = -1;

/** When a touch was made, in ms. In the browser, a press by key has no `nativeEvent`. */
export function stampOf({ nativeEvent, timeStamp }: Partial<GestureResponderEvent>) {
  const stamp = nativeEvent?.timestamp ?? timeStamp;
  return typeof stamp === 'number' ? stamp : Math.floor(Date.now() / 50);
}

/** Where and when a touch has changed. */
export function pointOf({ nativeEvent }: GestureResponderEvent): TouchPoint {
  const [touch = nativeEvent] = nativeEvent.changedTouches;
  return { x: touch.pageX, y: touch.pageY, at: Date.now() };
}
