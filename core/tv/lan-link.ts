import * as v from 'valibot';
import { optional } from '@/core/document/fields';
import { isRecord, parseJson } from '@/core/json';
import type { TimersPort } from '@/core/player/ports';
import { type RemoteMessage, tvStateSchema } from './messages';
import type { TvPairing } from './pairing';
import { messageId, seal, unseal } from './seal';

// At home, the phone sends messages to the TV itself, over the channel that the TV offers its apps.

const REMOTE_CHANNEL = 'app.velmo.remote';
const REMOTE_EVENT = 'velmo';
const CLIENT_NAME = 'VmVsbW9QaG9uZQ=='; // "VelmoPhone"
const RESULT_TIMEOUT_MS = 8000;

export type SendResult =
  { ok: true; via: 'lan' | 'mailbox'; id?: string } | { ok: false; error: string; id?: string };

/** Opens a web socket, or returns null if the address can't be opened. */
export type OpenSocket = (
  address: string,
  on: { open: () => void; message: (text: string) => void; closed: () => void },
) => { send: (text: string) => void; close: () => void } | null;

/** What a TV sends: its state, or the result of a message. */
const tvMessageSchema = v.variant('type', [
  v.object({ type: v.literal('state'), state: tvStateSchema }),
  v.object({ type: v.literal('result'), to: v.string(), ok: v.boolean(), error: optional(v.string()) }),
]);
type TvMessage = v.InferOutput<typeof tvMessageSchema>;

type Ports = {
  openSocket: OpenSocket;
  timers: TimersPort;
  now: () => number;
  onMessage: (message: TvMessage) => void;
  /** Called when the link has opened, or closed by itself. */
  onConnectionChange: () => void;
};

const channelAddress = ({ ip }: Pick<TvPairing, 'ip'>) =>
  `ws://${ip}:8001/api/v2/channels/${REMOTE_CHANNEL}?name=${CLIENT_NAME}`;

export class LanLink {
  open = false;
  private socket: ReturnType<OpenSocket> = null;
  private readonly seenIds = new Set<string>();
  private readonly awaitingResult = new Map<string, (result: SendResult) => void>();

  constructor(
    readonly pairing: TvPairing,
    private readonly ports: Ports,
  ) {}

  connect() {
    if (this.socket || !this.pairing.ip) return;
    const ifCurrent = <Args extends unknown[]>(run: (...args: Args) => void) => {
      return (...args: Args) => {
        if (this.socket === socket) run(...args);
      };
    };
    const socket: ReturnType<OpenSocket> = this.ports.openSocket(channelAddress(this.pairing), {
      open: ifCurrent(() => {
        this.open = true;
        this.ports.onConnectionChange();
        void this.send({ type: 'hello' });
      }),
      message: ifCurrent((text: string) => this.receive(text)),
      closed: ifCurrent(() => {
        this.close();
        for (const [id, settle] of [...this.awaitingResult]) settle({ ok: false, error: 'closed', id });
        this.ports.onConnectionChange();
      }),
    });
    this.socket = socket;
  }

  close() {
    const { socket } = this;
    this.socket = null;
    this.open = false;
    socket?.close();
  }

  /** Resolves with the TV's result, for a hello at once. After a timeout, the TV may still have got the message. */
  send(message: RemoteMessage, ms = RESULT_TIMEOUT_MS): Promise<SendResult> {
    const { socket, ports, awaitingResult } = this;
    const id = messageId();
    if (!socket || !this.open) return Promise.resolve({ ok: false, error: 'closed', id });
    const envelope = JSON.stringify(seal(this.pairing, message, ports.now(), id));
    const frame = {
      method: 'ms.channel.emit',
      params: { event: REMOTE_EVENT, to: 'broadcast', data: envelope },
    };
    return new Promise((done) => {
      if (message.type === 'hello') done({ ok: true, via: 'lan' });
      else {
        const timer = ports.timers.set(() => settle({ ok: false, error: 'timeout', id }), ms);
        const settle = (result: SendResult) => {
          ports.timers.clear(timer);
          awaitingResult.delete(id);
          done(result);
        };
        awaitingResult.set(id, settle);
      }
      socket.send(JSON.stringify(frame));
    });
  }

  private receive(text: string) {
    const frame = parseJson(text);
    if (!isRecord(frame) || frame.event !== REMOTE_EVENT) return;
    const opened = unseal(this.pairing, frame.data, this.ports.now(), this.seenIds);
    const message = opened.ok ? parseTvMessage(opened.body) : null;
    if (!message) return;
    if (message.type === 'result') {
      const { to, ok, error = 'unknown' } = message;
      this.awaitingResult.get(to)?.(ok ? { ok, via: 'lan', id: to } : { ok, error, id: to });
    }
    this.ports.onMessage(message);
  }
}

/** Null for the messages of other phones, which arrive on the same channel. */
export function parseTvMessage(body: unknown): TvMessage | null {
  const parsed = v.safeParse(tvMessageSchema, body);
  return parsed.success ? parsed.output : null;
}
