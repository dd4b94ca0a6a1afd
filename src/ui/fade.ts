/** A view that comes and goes by itself, without a frame drawn in script. */
export const fade = (shown: boolean, ms: number) =>
  ({
    opacity: shown ? 1 : 0,
    transitionProperty: 'opacity',
    transitionDuration: ms,
    transitionTimingFunction: 'ease-out',
  }) as const;
