import type { PressableProps } from 'react-native';

export const toggleProps = (on: boolean | undefined) => ({ 'aria-pressed': on }) as PressableProps;

export const selectedProps = (is: boolean | undefined) => ({ 'aria-current': is }) as PressableProps;
