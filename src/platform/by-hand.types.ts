import type { ScrollViewProps } from 'react-native';

/** Makes a list tell when a person scrolls it, which its scroll events don't: `holds` while a finger is on it. */
export type ByHand = (notify: (holds: boolean) => void) => ScrollViewProps;
