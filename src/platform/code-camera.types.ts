import type { ReactElement } from 'react';
import type { TextStyle } from 'react-native';

/** A camera that reads QR codes. Without permission it shows a button that asks for it. */
export type CodeCamera = (props: {
  /** The text above that button. */
  why: string;
  allow: string;
  textStyle: TextStyle;
  linkStyle: TextStyle;
  onCode: (text: string) => void;
}) => ReactElement | null;
