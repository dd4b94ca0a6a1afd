import type { ReactElement } from 'react';

/** Plays a short film once, without sound or controls, and fills its box. */
export type Clip = (props: {
  uri: string;
  /** Its first picture is on the screen; `seconds` is its length, where it tells. */
  onBegin: (seconds: number | null) => void;
  onEnd: () => void;
  onError: (why: string) => void;
}) => ReactElement;
