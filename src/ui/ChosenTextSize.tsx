import type { PropsWithChildren } from 'react';
import { TextSize } from '@/src/platform/text-size';
import { useTextScale } from './display';

/** For the screens that the user's choice of larger text speaks of: it enlarges all texts inside. */
export const ChosenTextSize = ({ children }: PropsWithChildren) => (
  <TextSize value={useTextScale()(100) / 100}>{children}</TextSize>
);
