import type { ScrollViewProps } from 'react-native';

/** Props that notify when the user scrolls a list, unlike `onScroll`, which also fires when the app does. */
export type UserScrollProps = (notify: (holds: boolean) => void) => ScrollViewProps;
