import { type ComponentType, createContext, type PropsWithChildren } from 'react';
import type { StageKind } from '@/core/document/terms';
import type { HomeChip } from '@/core/home/cards';
import type { FardPrayer } from '@/core/prayer/terms';
import type { WorldFrame } from './frame';
import type { StageModel } from './use-stage';

/** What the home hands through to its worlds. */
export type HomeDoors = {
  /** The followed masjid's name, or "". */
  masjid: string;
  place: string;
  /** Opens the day's times. */
  onRailPress: () => void;
  /** Opens the adhan's sounds, at a prayer if one is named. */
  onSound: (prayer?: FardPrayer) => void;
  onTravel: () => void;
};

export type WorldProps = HomeDoors & {
  frame: WorldFrame;
  model: StageModel;
  chips: readonly HomeChip[];
  /** It is the chosen world. */
  onStage: boolean;
};

/** What a world knows outside of its layers. `kept` tells whether it is among those that the stage turns between. */
export type AroundProps = {
  frame: Omit<WorldFrame, 'shift'>;
  model: StageModel;
  onStage: boolean;
  kept: boolean;
};

/** A world's backdrop, and the words that stand before it. */
export type World = {
  Ground: ComponentType<WorldProps>;
  Words: ComponentType<WorldProps>;
  /** Holds what the two share. */
  Around?: ComponentType<PropsWithChildren<AroundProps>>;
  /** The words move by themselves: they are taken off the stage while they are out of sight. */
  lively?: boolean;
};

export type Worlds = Partial<Record<StageKind, World>>;

/** All worlds that the app has; the stage shows those of them that the settings want. */
export const WorldsContext = createContext<Worlds>({});
