import { request } from './request';

/** Fetches a text. Null if that fails, takes too long, or gives more than `most` bytes. */
export const fetchText = (address: string, most: number, timeoutMs = 20_000): Promise<string | null> =>
  request(address, {}, timeoutMs, most).then(
    ({ ok, text }) => (ok ? text : null),
    () => null,
  );
