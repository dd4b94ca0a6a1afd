import type { ViewProps } from 'react-native';

/** Without the browser's click, which follows the touch, a text field also keeps its focus. */
export const ignoreTapsProps = (ignored: () => boolean): ViewProps => ({
  onTouchEndCapture: (event) => {
    if (!ignored()) return;
    event.stopPropagation();
    if (event.cancelable) event.preventDefault();
  },
});
