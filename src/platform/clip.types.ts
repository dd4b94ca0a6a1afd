import type { ReactElement } from 'react';

/** Plays a short video once, without sound or controls, filling its box. */
export type Clip = (props: {
  uri: string;
  /** Called when the first frame shows. `seconds` is the length, if known. */
  onBegin: (seconds: number | null) => void;
  onEnd: () => void;
  onError: (why: string) => void;
}) => ReactElement;
