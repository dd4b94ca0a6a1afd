import { request } from './request';

/** What an address answers with, or null when nothing good comes in time. */
export const fetchText = (address: string, timeoutMs = 20_000): Promise<string | null> =>
  request(address, {}, timeoutMs).then(
    ({ ok, text }) => (ok ? text : null),
    () => null,
  );
