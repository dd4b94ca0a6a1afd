import type { FilePath } from './files.types';

export type TransferEnd =
  | { is: 'whole' }
  /** Stopped by us, or given up by the connection, the server or the phone's storage; the part keeps what came. */
  | { is: 'stopped' | 'offline' | 'refused' | 'full'; why: string };

/** Writes what an address holds into a part, from the part's end on where the server can go on there. */
export type Transfer = (
  address: string,
  part: FilePath,
  /** Told now and then with all bytes that the part has by then. */
  notify: (received: number) => void,
) => { end: Promise<TransferEnd>; stop(): void };
