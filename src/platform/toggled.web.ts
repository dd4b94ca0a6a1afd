import type { PressableProps } from 'react-native';

export const toggled = (on: boolean | undefined) => ({ 'aria-pressed': on }) as PressableProps;
