// @vitest-environment node
import { expect, test, vi } from 'vitest';
import { request } from './request';

test('a phone gets no old answer: its fetch keeps them unless a header forbids it', async () => {
  const phoneFetch = vi.fn(async (_: string, { headers }: { headers: object }) => Response.json(headers));
  vi.stubGlobal('fetch', phoneFetch);
  const { text } = await request('http://packs/apk/latest.json', { headers: { 'x-velmo-at': '1' } });
  expect(JSON.parse(text)).toEqual({ 'Cache-Control': 'no-store', 'x-velmo-at': '1' });
});
