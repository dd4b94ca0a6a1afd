import { type ComponentType, createElement, lazy, useState } from 'react';

const AGAIN_MS = 1000;

const pieces = new Set<() => Promise<unknown>>();

/** Loads all lazy components in advance, one after the other. */
export async function preloadComponents(pause: () => Promise<void>) {
  for (const bring of pieces) {
    await pause();
    try {
      await bring();
    } catch {
      return; // offline: each component loads when it is first shown
    }
  }
}

/** Like React's `lazy`, but retries once, and renders at once if `preloadComponents` has already loaded the code. */
export function lazyComponent<Props extends object>(load: () => Promise<ComponentType<Props>>) {
  let piece: ComponentType<Props> | undefined;
  const bring = async () => {
    piece ??= await load();
    return { default: piece };
  };
  pieces.add(bring);
  const Coming = lazy<ComponentType<Props>>(() =>
    bring().catch(async () => {
      await new Promise((again) => setTimeout(again, AGAIN_MS));
      return bring();
    }),
  );
  // biome-ignore lint/correctness/noComponentHookFactories: called once for each component, outside of all others
  return function Later(props: Props) {
    const [Piece] = useState(() => piece ?? Coming);
    return createElement<Props>(Piece as ComponentType<Props>, props);
  };
}
