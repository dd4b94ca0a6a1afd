import { type ComponentType, createContext } from 'react';

/** The side for memorising, provided by its own area. Without it the tab has two sides. */
export const HifzSideContext = createContext<ComponentType | null>(null);
