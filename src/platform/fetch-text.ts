import { request } from './request';

const TIMEOUT_MS = 20_000;

/** Fetches a text. Null if that fails, takes too long, or gives more than `maxBytes` bytes. */
export const fetchText = (address: string, maxBytes: number): Promise<string | null> =>
  request(address, {}, TIMEOUT_MS, maxBytes).then(
    ({ ok, text }) => (ok ? text : null),
    () => null,
  );
