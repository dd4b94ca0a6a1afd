import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import type { PanAwareScroll as Type } from './pan-aware-scroll.types';

export const PanAwareScroll = (({ pans, children }) => (
  <GestureDetector gesture={Gesture.Native().requireExternalGestureToFail(...pans)}>
    {children}
  </GestureDetector>
)) satisfies Type;
