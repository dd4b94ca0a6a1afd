import type { PressableProps } from 'react-native';

/** Props of a button that stays on or off; none for one that does neither. React Native doesn't know `aria-pressed`. */
export const toggled = (on: boolean | undefined): PressableProps =>
  on === undefined ? {} : { 'aria-checked': on };
