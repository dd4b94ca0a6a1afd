import type { Settings } from '@/core/document/document';
import type { RowsContext } from '@/core/settings/rows';

/** A paired TV as it last told of itself. */
export type TvView = { settings: Settings } & Pick<RowsContext, 'idleShows' | 'takesCatalog'>;

export type Tvs = {
  pairings: readonly { tv: string; name: string }[];
  /** Null for a TV that isn't paired or hasn't told anything yet. */
  view: (tv: string) => TvView | null;
  /** Keeps a TV's state fresh until the returned function is called. */
  watch: (tv: string) => () => void;
  /** Changes a TV's settings; `what` names the change in the list of those sent. */
  patch: (tv: string, change: (settings: Settings) => Settings, what: string) => void;
};

const NO_TVS: Tvs = { pairings: [], view: () => null, watch: () => () => undefined, patch: () => undefined };

export const useTvs = (): Tvs => NO_TVS;
