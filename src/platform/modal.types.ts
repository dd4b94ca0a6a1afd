import type { ReactNode } from 'react';

/** A layer over the whole app; what lies behind takes no touch, no focus and no screen reader. */
export type Modal = (props: {
  /** What a screen reader calls it. */
  label?: string;
  /** The back button or Escape. */
  onBack: () => void;
  children: ReactNode;
}) => ReactNode;
