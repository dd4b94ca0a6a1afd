import type { PressableProps } from 'react-native';

/** Props of a button that stays on or off; none for one that does neither. React Native doesn't know `aria-pressed`. */
export const toggled = (on: boolean | undefined): PressableProps =>
  on === undefined ? {} : { 'aria-checked': on };

/** Props of a button that stands for one of several, such as a day. A browser reads `aria-selected` on tabs alone. */
export const chosen = (is: boolean | undefined): PressableProps => ({ 'aria-selected': is });
