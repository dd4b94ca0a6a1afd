import { type ComponentType, createElement, lazy, useState } from 'react';

const AGAIN_MS = 1000;

const pieces = new Set<() => Promise<unknown>>();

/** Brings near what is still to come, one piece after the other, so that nobody waits for it later. */
export async function bringPieces(pause: () => Promise<void>) {
  for (const bring of pieces) {
    await pause();
    try {
      await bring();
    } catch {
      return; // without a network each piece comes when it is shown
    }
  }
}

/** A piece whose code comes when it is first shown, if `bringPieces` hasn't brought it before. A network that stumbles is given a second chance. */
export function later<Props extends object>(load: () => Promise<ComponentType<Props>>) {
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
  // biome-ignore lint/correctness/noComponentHookFactories: a piece is named once, outside of all components
  return function Later(props: Props) {
    const [Piece] = useState(() => piece ?? Coming);
    return createElement<Props>(Piece as ComponentType<Props>, props);
  };
}
