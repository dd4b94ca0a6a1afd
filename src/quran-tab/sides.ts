import { type ComponentType, createContext } from 'react';

/** The side for memorising, which its own area puts here; without it the tab has two sides. */
export const HifzSideContext = createContext<ComponentType | null>(null);
