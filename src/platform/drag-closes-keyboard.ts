import type { ScrollViewProps } from 'react-native';

/** Props for a list under a text field: dragging it closes the keyboard. */
export const dragClosesKeyboardProps: ScrollViewProps = { keyboardDismissMode: 'on-drag' };
