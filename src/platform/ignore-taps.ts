import type { ViewProps } from 'react-native';

/** Props for a view in which taps do nothing while `ignored` returns true. Drags still work. */
export const ignoreTapsProps = (ignored: () => boolean): ViewProps => ({
  onStartShouldSetResponderCapture: ignored,
  onTouchEndCapture: (event) => ignored() && event.stopPropagation(), // `Tap` listens to the touch itself
});
