import { afterEach, expect, test, vi } from 'vitest';
import { upload } from './upload';

let request: FakeRequest;
class FakeRequest {
  upload = { onprogress: (_: { loaded: number }) => {} };
  status = 201;
  responseText = 'stored';
  onload = () => {};
  onabort = () => {};
  open() {}
  send() {
    request = this;
  }
  abort = () => this.onabort();
}

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('an upload stops at once, but not while the service may be storing what it was sent', async () => {
  vi.useFakeTimers();
  vi.stubGlobal('XMLHttpRequest', FakeRequest);
  const send = (sent: number) => {
    const { end, stop } = upload('http://service', {}, new Uint8Array(900), () => {});
    request.upload.onprogress({ loaded: sent });
    stop();
    return end.catch((error: Error) => error.message);
  };
  expect(await send(899)).toBe('no answer');

  const stored = send(900);
  request.onload();
  expect(await stored).toEqual({ status: 201, text: 'stored' });

  const lost = send(900);
  vi.advanceTimersByTime(10_000);
  expect(await lost).toBe('no answer');
});
