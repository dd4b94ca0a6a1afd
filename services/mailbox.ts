import { MINUTE_MS } from '@/core/numbers';
import { AT_HEADER, MAILBOX_PATH, SIG_HEADER } from '@/core/tv/mailbox';
import { mailboxSig, type RemoteEnvelope, sameHex } from '@/core/tv/seal';
import { readBody } from './body';
import { errorResponse, type Service } from './service';

const CLOCKS_APART_MS = 10 * MINUTE_MS;
const MESSAGE_MAX = 512 * 1024;
const QUEUE_MAX = 50;
const RESULTS_KEPT = 50;

type Box = {
  key: string;
  state: RemoteEnvelope | null;
  seenAt: string | null;
  queue: { message: RemoteEnvelope; ttl: number; until: number }[];
  results: RemoteEnvelope[];
};

/** Keeps messages between phones and TVs on different networks. It checks who may ask, but can't forge messages. */
export class MailboxService {
  private readonly boxes = new Map<string, Box>();

  constructor(private readonly now = Date.now) {}

  /** Opens a TV's mailbox. Its phones sign their requests with `key`. */
  open(tv: string, key: string) {
    this.boxes.set(tv, { key, state: null, seenAt: null, queue: [], results: [] });
  }

  /** Saves a TV's state and answers, and returns the messages for it. */
  checkIn(tv: string, state: RemoteEnvelope | null, results: readonly RemoteEnvelope[]): RemoteEnvelope[] {
    const box = this.boxes.get(tv);
    if (!box) return [];
    const messages = this.waiting(box).map(({ message }) => message);
    box.queue = [];
    box.state = state ?? box.state;
    box.seenAt = new Date(this.now()).toISOString();
    box.results = [...box.results, ...results].slice(-RESULTS_KEPT);
    return messages;
  }

  service: Service = async (request, { pathname }) => {
    const [, tv, operation] =
      new RegExp(`^${MAILBOX_PATH}/tv/([0-9a-f]{16})/(state|send|cancel)$`).exec(pathname) ?? [];
    if (!tv) return null;
    const box = this.boxes.get(tv);
    if (!box) return errorResponse(404, 'unknown-tv');
    const body = (await readBody(request, MESSAGE_MAX))?.toString();
    if (body === undefined) return errorResponse(413, 'too-large');
    const at = Number(request.headers.get(AT_HEADER));
    const wanted = mailboxSig(box.key, operation as 'state', tv, at, body);
    if (!sameHex(wanted, request.headers.get(SIG_HEADER) ?? '')) return errorResponse(403, 'signature');
    if (!(Math.abs(this.now() - at) < CLOCKS_APART_MS)) return errorResponse(403, 'time');

    const queue = this.waiting(box);
    if (operation === 'state') {
      const { state, seenAt, results } = box;
      const list = queue.map(({ message, ttl }) => ({ id: message.id, ttl }));
      const now = new Date(this.now()).toISOString();
      return Response.json({ state, seenAt, results, queue: list, waiting: list.length, now });
    }
    const asked = read(body);
    if (operation === 'cancel') {
      box.queue = queue.filter(({ message }) => message.id !== asked?.id);
      return Response.json({ cancelled: box.queue.length < queue.length });
    }
    const message = asked?.message;
    const ttl = Number(asked?.ttl);
    if (typeof message?.id !== 'string' || !(ttl > 0)) return errorResponse(400, 'bad-request');
    if (queue.length >= QUEUE_MAX) return errorResponse(429, 'too-many');
    box.queue = [...queue, { message, ttl, until: this.now() + ttl }];
    return Response.json({ ok: true });
  };

  private waiting = (box: Box) => box.queue.filter(({ until }) => until > this.now());
}

function read(body: string): { id?: string; message?: RemoteEnvelope; ttl?: number } | null {
  try {
    return JSON.parse(body);
  } catch {
    return null;
  }
}
