import { type ComponentType, lazy } from 'react';

const AGAIN_MS = 1000;

/** A screen whose code comes when it is first opened. A network that stumbles is given a second chance. */
export const later = (load: () => Promise<ComponentType>) =>
  lazy(async () => {
    const screen = await load().catch(async () => {
      await new Promise((again) => setTimeout(again, AGAIN_MS));
      return load();
    });
    return { default: screen };
  });
