import type { WebSocket } from 'ws';
import type { Device } from './device';

/**
 * The app's web sockets (`WebSocketModule.kt` of React Native). The phone knows a socket only once it is open: closing it
 * before does nothing.
 */
export function makeSockets(device: Device) {
  const sockets = new Map<number, WebSocket>();

  const connect = async (address: string, _protocols: unknown, _options: unknown, id: number) => {
    const { emit } = device; // a later process of the app has other sockets by the same numbers
    const tell = (event: string, news: object = {}) => emit(`websocket${event}`, { id, ...news });
    const { WebSocket } = await import('ws'); // only here, as not every engine that runs the tests has sockets
    const socket = new WebSocket(address);
    const opened = new Promise<void>((done) => {
      socket.on('open', () => {
        sockets.set(id, socket);
        tell('Open', { protocol: '' });
        done();
      });
      socket.on('error', ({ message }) => {
        tell('Failed', { message });
        done();
      });
    });
    socket.on('message', (data) => tell('Message', { type: 'text', data: String(data) }));
    socket.on('close', (code, reason) => tell('Closed', { code, reason: String(reason) }));
    await opened;
  };
  /** Ends once the other side has answered all that was sent before. */
  const answered = (socket: WebSocket) =>
    new Promise((done) => {
      socket.once('pong', done).once('close', done);
      socket.ping(undefined, undefined, (isClosed) => isClosed && done(isClosed));
    });

  const turbo = () => ({
    WebSocketModule: {
      connect: (...given: Parameters<typeof connect>) => void device.clock.during(connect(...given)),
      send: (text: string, id: number) => {
        const socket = sockets.get(id);
        socket?.send(text);
        if (socket) void device.clock.during(answered(socket));
      },
      close: (code: number, reason: string, id: number) => {
        sockets.get(id)?.close(code, reason);
        sockets.delete(id);
      },
    },
  });
  const end = () => {
    for (const socket of sockets.values()) socket.terminate();
    sockets.clear();
  };
  return { turbo, end };
}
