import type { FilePath } from './files.types';

export type TransferEnd =
  | { is: 'whole' }
  /** Stopped by the app, or failed. The partial file keeps what has arrived. */
  | { is: 'stopped' | 'offline' | 'refused' | 'full'; why: string };

/** Downloads into a partial file, and resumes at its end if the server supports that. */
export type Transfer = (
  address: string,
  part: FilePath,
  /** Called now and then with the size of the partial file. */
  notify: (received: number) => void,
) => { end: Promise<TransferEnd>; stop(): void };
