import type { ReactNode } from 'react';

/** A layer over the whole app. Touches, focus and screen readers can't reach what is behind it. */
export type Modal = (props: {
  /** Its name for screen readers. */
  label?: string;
  /** Called for the back button or Escape. */
  onBack: () => void;
  /** Called instead when a notice or a link opens another screen. */
  onLink?: () => void;
  children: ReactNode;
}) => ReactNode;
