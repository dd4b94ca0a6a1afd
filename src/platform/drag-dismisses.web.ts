import { Keyboard, type ScrollViewProps } from 'react-native';

/** Browsers don't tell a drag from any other scrolling, such as that of a list that grows shorter while one types. */
export const dragDismisses: ScrollViewProps = { onTouchMove: () => Keyboard.dismiss() };
