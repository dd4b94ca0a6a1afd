import { Keyboard, type ScrollViewProps } from 'react-native';

/** Listens to touches, since a browser's list also scrolls when it gets shorter while the user types. */
export const dragDismisses: ScrollViewProps = { onTouchMove: () => Keyboard.dismiss() };
