import { request } from './request';

/** Fetches a text. Null if that fails, takes too long, or gives more than `maxBytes` bytes. */
export const fetchText = (address: string, maxBytes: number, timeoutMs = 20_000): Promise<string | null> =>
  request(address, {}, timeoutMs, maxBytes).then(
    ({ ok, text }) => (ok ? text : null),
    () => null,
  );
