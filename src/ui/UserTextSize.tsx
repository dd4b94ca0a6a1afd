import type { PropsWithChildren } from 'react';
import { TextSize } from '@/src/platform/text-size';
import { useTextScale } from './display';

/** Applies the user's text size setting to all texts inside. Only for the screens that the setting names. */
export const UserTextSize = ({ children }: PropsWithChildren) => (
  <TextSize value={useTextScale()(100) / 100}>{children}</TextSize>
);
