import type { Device } from './device';
import { Native } from './native';

/** The phone's connection, and the requests that go through it. */
export function makeNetwork(device: Device) {
  const sent: Sent[] = [];
  let state = new Native();
  const read = () => ({ type: device.isOnline ? 'WIFI' : 'NONE', isConnected: device.isOnline });
  const expo = () => {
    state = new Native();
    return {
      ExpoNetwork: Object.assign(state, { getNetworkStateAsync: async () => read() }),
      ExpoFetchModule: fetchModule(device, sent),
    };
  };
  /** Loses the network, or finds it again. Downloads are as fast as before, unless told otherwise. */
  const connect = (isOnline: boolean, bytesPerSecond = device.bytesPerSecond) => {
    device.isOnline = isOnline;
    device.bytesPerSecond = bytesPerSecond;
    state.emit('onNetworkStateChanged', read());
  };
  return { expo, controls: { connect, sent } };
}

/** What a request has taken out of the phone. */
type Sent = { method: string; address: string; body: Uint8Array };

/** Sends a request to the services, which the default address, where nobody ever answers, stands for. */
export function request({ clock, isOnline, services }: Device, address: string, options: RequestInit) {
  if (!isOnline) return Promise.reject(new Error('Unable to resolve host'));
  return clock.during(fetch(address.replace('https://velmo.example', services), options));
}

/** Waits as long as a download takes. It breaks when the network is lost, and ends with the app. */
export async function receive(device: Device, bytes: number, signal: AbortSignal) {
  const { isAlive } = device.clock;
  for (let left = bytes; left > device.bytesPerSecond; left -= device.bytesPerSecond) {
    await new Promise<void>((next) => void device.clock.after(1000, () => isAlive() && next()));
    if (!device.isOnline) throw new Error('Software caused connection abort');
    signal.throwIfAborted();
  }
}

function fetchModule(device: Device, sent: Sent[]) {
  const { clock } = device;
  class NativeResponse extends Native {
    answer = new Response();
    readonly ended = new AbortController();
    get _rawHeaders() {
      return [...this.answer.headers];
    }
    get status() {
      return this.answer.status;
    }
    get url() {
      return this.answer.url;
    }
    arrayBuffer() {
      return clock.during(this.answer.arrayBuffer());
    }
    text() {
      return clock.during(this.answer.text());
    }
    async startStreaming() {
      const content = new Uint8Array(await clock.during(this.answer.arrayBuffer()));
      await receive(device, content.length, this.ended.signal);
      return content;
    }
  }
  class NativeRequest extends Native {
    constructor(private readonly response: NativeResponse) {
      super();
    }
    async start(
      address: string,
      { method = '', headers }: RequestInit,
      body: Uint8Array<ArrayBuffer> | null,
    ) {
      const { signal } = this.response.ended;
      if (body) sent.push({ method, address, body });
      this.response.answer = await request(device, address, { method, headers, body, signal });
    }
    cancel() {
      return this.response.ended.abort();
    }
  }
  return { NativeResponse, NativeRequest };
}
