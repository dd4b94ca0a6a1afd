import type { PressableProps } from 'react-native';

/** Props of a toggle button; none if `on` is undefined. React Native doesn't know `aria-pressed`. */
export const toggleProps = (on: boolean | undefined): PressableProps =>
  on === undefined ? {} : { 'aria-checked': on };

/** Props of a button for one of several things, such as days. Browsers support `aria-selected` only on tabs. */
export const selectedProps = (is: boolean | undefined): PressableProps => ({ 'aria-selected': is });
