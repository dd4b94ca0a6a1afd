import type { ReactElement } from 'react';

/** A camera that reads QR codes. Without permission it shows a button that asks for it. */
export type CodeCamera = (props: {
  /** The text above that button. */
  why: string;
  allow: string;
  onCode: (text: string) => void;
}) => ReactElement | null;
