/** A few small secrets, kept where no other app, no backup and no log gets at them. */
export type Secrets = {
  /** Once before the first reading. */
  open(): Promise<void>;
  /** Null when there is none; throws when the store can't tell. */
  get(name: string): string | null;
  /** Whether it was kept. */
  set(name: string, secret: string): Promise<boolean>;
  remove(name: string): Promise<boolean>;
};
