import type { ReactElement } from 'react';

/** A camera that tells the text of each QR code it sees. It asks for its permission with the button it shows. */
export type CodeCamera = (props: {
  /** Over the button that asks. */
  why: string;
  allow: string;
  onCode: (text: string) => void;
}) => ReactElement | null;
