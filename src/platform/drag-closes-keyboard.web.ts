import { Keyboard, type ScrollViewProps } from 'react-native';

/** Listens to touches, since a browser's list also scrolls when it gets shorter while the user types. */
export const dragClosesKeyboardProps: ScrollViewProps = { onTouchMove: () => Keyboard.dismiss() };
