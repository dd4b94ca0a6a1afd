import type { ScrollViewProps } from 'react-native';

/** For a list under a text field: a finger that drags it puts the keyboard away. */
export const dragDismisses: ScrollViewProps = { keyboardDismissMode: 'on-drag' };
