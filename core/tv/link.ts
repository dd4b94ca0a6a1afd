import * as v from 'valibot';
import { isFields, maybe } from '@/core/document/fields';
import type { TimersPort } from '@/core/player/ports';
import { type RemoteMessage, tvStateSchema } from './messages';
import type { TvPairing } from './pairing';
import { messageId, parsed, seal, unseal } from './seal';

// At home the phone speaks with the TV itself, by the channel that the TV keeps for its apps.

const REMOTE_CHANNEL = 'app.velmo.remote';
const REMOTE_EVENT = 'velmo';
const CLIENT = 'VmVsbW9QaG9uZQ=='; // "VelmoPhone"
const ANSWER_MS = 8000;

export type SendResult =
  { ok: true; via: 'lan' | 'mailbox'; id?: string } | { ok: false; error: string; id?: string };

/** An open line; null where none can be made. Each event is told once, and none after `close`. */
export type OpenSocket = (
  address: string,
  on: { open: () => void; message: (text: string) => void; closed: () => void },
) => { send: (text: string) => void; close: () => void } | null;

/** What a TV says: its state, or what became of a message. */
const tvSayingSchema = v.variant('type', [
  v.object({ type: v.literal('state'), state: tvStateSchema }),
  v.object({ type: v.literal('result'), to: v.string(), ok: v.boolean(), error: maybe(v.string()) }),
]);
type TvSaying = v.InferOutput<typeof tvSayingSchema>;

type Ports = {
  openSocket: OpenSocket;
  timers: TimersPort;
  now: () => number;
  heard: (saying: TvSaying) => void;
  /** The line opened, or broke by itself. */
  changed: () => void;
};

const channelAddress = ({ ip }: Pick<TvPairing, 'ip'>) =>
  `ws://${ip}:8001/api/v2/channels/${REMOTE_CHANNEL}?name=${CLIENT}`;

export class LanLink {
  open = false;
  private socket: ReturnType<OpenSocket> = null;
  private readonly seen = new Set<string>();
  private readonly waiting = new Map<string, (result: SendResult) => void>();

  constructor(
    readonly pairing: TvPairing,
    private readonly ports: Ports,
  ) {}

  connect() {
    if (this.socket || !this.pairing.ip) return;
    const own = <Args extends unknown[]>(run: (...args: Args) => void) => {
      return (...args: Args) => {
        if (this.socket === socket) run(...args);
      };
    };
    const socket: ReturnType<OpenSocket> = this.ports.openSocket(channelAddress(this.pairing), {
      open: own(() => {
        this.open = true;
        this.ports.changed();
        void this.send({ type: 'hello' });
      }),
      message: own((text: string) => this.receive(text)),
      closed: own(() => {
        this.close();
        for (const [id, settle] of [...this.waiting]) settle({ ok: false, error: 'closed', id });
        this.ports.changed();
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

  /** A hello waits for no result. What the TV doesn't answer in time may still have reached it. */
  send(message: RemoteMessage, ms = ANSWER_MS): Promise<SendResult> {
    const { socket, ports, waiting } = this;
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
          waiting.delete(id);
          done(result);
        };
        waiting.set(id, settle);
      }
      socket.send(JSON.stringify(frame));
    });
  }

  private receive(text: string) {
    const frame = parsed(text);
    if (!isFields(frame) || frame.event !== REMOTE_EVENT) return;
    const opened = unseal(this.pairing, frame.data, this.ports.now(), this.seen);
    const saying = opened.ok ? tvSaying(opened.body) : null;
    if (!saying) return;
    if (saying.type === 'result') {
      const { to, ok, error = 'unknown' } = saying;
      this.waiting.get(to)?.(ok ? { ok, via: 'lan', id: to } : { ok, error, id: to });
    }
    this.ports.heard(saying);
  }
}

/** Phones of one home hear each other's messages, too: only a TV's own sayings count. */
export function tvSaying(body: unknown): TvSaying | null {
  const said = v.safeParse(tvSayingSchema, body);
  return said.success ? said.output : null;
}
