/** A quiet notice that comes and goes by itself. */
export type CountdownNotice = {
  id: string;
  /** When it comes and when it leaves. */
  at: number;
  until: number;
  title: string;
  body: string;
  /** Whether a clock in it runs down to its end. */
  counts: boolean;
  prayer?: string;
};

export type CountdownTap = { prayer?: unknown; at: Date };

export type Countdowns = {
  /** The ids of those that are to come or stand there now. */
  held(): Promise<string[]>;
  arm(notice: CountdownNotice, channel: { id: string; name: string }): Promise<void>;
  cancel(id: string): Promise<void>;
  /** Runs whenever one comes while the app is away or closed. To be called as the code is loaded. */
  whenShown(run: () => Promise<void>): void;
  /** Hears of each tapped one once, also of the one that opened the app. */
  onTap(notify: (tap: CountdownTap) => void): () => void;
};
