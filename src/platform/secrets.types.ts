/** Stores a few small secrets, safe from other apps, backups and logs. */
export type Secrets = {
  /** Call this once before the first `get`. */
  open(): Promise<void>;
  /** Null if there is none. Throws if the store can't be read. */
  get(name: string): string | null;
  /** False if it couldn't be saved. */
  set(name: string, secret: string): Promise<boolean>;
  remove(name: string): Promise<boolean>;
};
