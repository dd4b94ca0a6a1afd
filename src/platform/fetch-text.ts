import { request } from './request';

/** What an address answers with, in no more than `most` bytes, or null when nothing good comes in time. */
export const fetchText = (address: string, most: number, timeoutMs = 20_000): Promise<string | null> =>
  request(address, {}, timeoutMs, most).then(
    ({ ok, text }) => (ok ? text : null),
    () => null,
  );
