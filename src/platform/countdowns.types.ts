/** A silent notice that appears and disappears by itself. */
export type CountdownNotice = {
  id: string;
  /** When it appears and when it disappears. */
  at: number;
  until: number;
  title: string;
  body: string;
  /** Whether it shows a countdown to `until`. */
  counts: boolean;
  prayer?: string;
};

export type CountdownTap = { prayer?: unknown; at: Date };

export type Countdowns = {
  /** Ids of the planned and of the visible ones. */
  held(): Promise<string[]>;
  arm(notice: CountdownNotice, channel: { id: string; name: string }): Promise<void>;
  cancel(id: string): Promise<void>;
  /** Runs each time one appears while the app is in the background or closed. Call this while the code loads. */
  whenShown(run: () => Promise<void>): void;
  /** Notifies each tap once, including the one that opened the app. */
  onTap(notify: (tap: CountdownTap) => void): () => void;
};
