import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import type { PanAwareScroll as Type } from './pan-aware-scroll.types';

export const PanAwareScroll = (({ pans, children }) => {
  // Otherwise Android would stop the list as soon as the finger leaves it.
  const scroll = Gesture.Native().shouldCancelWhenOutside(false);
  return <GestureDetector gesture={scroll.requireExternalGestureToFail(...pans)}>{children}</GestureDetector>;
}) satisfies Type;
