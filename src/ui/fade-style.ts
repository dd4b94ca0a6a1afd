/** A style that fades a view in and out by CSS transition, without JavaScript for each frame. */
export const fadeStyle = (shown: boolean, ms: number) =>
  ({
    opacity: shown ? 1 : 0,
    transitionProperty: 'opacity',
    transitionDuration: ms,
    transitionTimingFunction: 'ease-out',
  }) as const;
