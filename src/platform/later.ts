import { type ComponentType, lazy } from 'react';

const AGAIN_MS = 1000;

/** A piece whose code comes when it is first shown. A network that stumbles is given a second chance. */
export const later = <Props = object>(load: () => Promise<ComponentType<Props>>) =>
  lazy<ComponentType<Props>>(async () => {
    const piece = await load().catch(async () => {
      await new Promise((again) => setTimeout(again, AGAIN_MS));
      return load();
    });
    return { default: piece };
  });
