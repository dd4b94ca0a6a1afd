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
 * A button for shelves and chip rows that lie on a surface with a drag of its own. There the drag often takes
 * the touch away, and the press is lost: so a short, still touch counts as well. A tap never fires twice.
 * One that holds other buttons takes another role, as buttons can't stand in each other.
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
        // A drag that comes back to where it began is still a drag.
        if (!isTap(start.current, pointOf(event))) start.current = null;
      }}
      onTouchCancel={() => {
        start.current = null;
      }}
      onTouchEnd={(event) => {
        const tapped = !button.disabled && isTap(start.current, pointOf(event));
        start.current = null;
        if (!tapped || stampOf(event) === lastStamp) return;
        // The browser's click comes after this, and would land on whatever the press has opened.
        if (event.cancelable) event.preventDefault();
        fire(event);
      }}
      onPress={fire}
    />
  );
}

/** Of the last touch that any button answered: one inside another is told first, and the outer one then keeps still. */
let lastStamp = -1;

/** A press by key comes in the browser as the bare event of the key. */
function stampOf({ nativeEvent, timeStamp }: Partial<GestureResponderEvent>) {
  const stamp = nativeEvent?.timestamp ?? timeStamp;
  return typeof stamp === 'number' ? stamp : Math.floor(Date.now() / 50);
}

function pointOf({ nativeEvent }: GestureResponderEvent): TouchPoint {
  const [touch = nativeEvent] = nativeEvent.changedTouches;
  return { x: touch.pageX, y: touch.pageY, at: Date.now() };
}
