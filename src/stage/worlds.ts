import { type ComponentType, createContext, type PropsWithChildren } from 'react';
import type { StageKind } from '@/core/document/terms';
import type { HomeChip } from '@/core/home/chips';
import type { FardPrayer } from '@/core/prayer/terms';
import type { StageModel } from './use-stage';
import type { WorldFrame } from './world-frame';

/** What the home passes on to its worlds. */
export type SharedWorldProps = {
  /** The followed masjid's name, or "". */
  masjid: string;
  place: string;
  /** Opens the day's times. */
  onRailPress: () => void;
  /** Opens the adhan's sounds, at a prayer if one is named. */
  onSound: (prayer?: FardPrayer) => void;
  onTravel: () => void;
};

export type WorldProps = SharedWorldProps & {
  frame: WorldFrame;
  model: StageModel;
  chips: readonly HomeChip[];
  /** Whether the stage shows this world. */
  onStage: boolean;
};

/** `inRotation`: whether it is among the worlds that the stage turns between. */
export type WorldProviderProps = {
  frame: Omit<WorldFrame, 'shift'>;
  model: StageModel;
  onStage: boolean;
  inRotation: boolean;
};

/** A world's backdrop, and the words that stand before it. */
export type World = {
  Ground: ComponentType<WorldProps>;
  Words: ComponentType<WorldProps>;
  /** Provides what the two share. */
  Provider?: ComponentType<PropsWithChildren<WorldProviderProps>>;
  /** Whether the words are animated. They are then taken out of the layout while they are off screen. */
  isAnimated?: boolean;
};

export type Worlds = Partial<Record<StageKind, World>>;

/** All worlds that the app has; the stage shows those of them that the settings want. */
export const WorldsContext = createContext<Worlds>({});
