import type { PressableProps } from 'react-native';

export const toggled = (on: boolean | undefined) => ({ 'aria-pressed': on }) as PressableProps;

export const chosen = (is: boolean | undefined) => ({ 'aria-current': is }) as PressableProps;
