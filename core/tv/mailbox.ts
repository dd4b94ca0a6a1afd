import { isRecord, parseJson } from '@/core/json';
import { parseTvMessage, type SendResult } from './lan-link';
import { mailboxTtl, type RemoteMessage, type TvState } from './messages';
import type { TvPairing } from './pairing';
import { mailboxKey, mailboxSig, messageId, seal, unseal } from './seal';
import type { MailboxReading } from './sent-changes';

// While the TV is off or the phone away from home, messages wait in a mailbox on a server.
// The server can read them, but can't sign any.

export const MAILBOX_PATH = '/remote/v1';
export const AT_HEADER = 'x-velmo-at';
export const SIG_HEADER = 'x-velmo-sig';

export type MailboxReply =
  | { error: 'offline' | 'forgotten' }
  | (MailboxReading & { state: TvState | null; seenAt: string | null; waiting: number; now: string | null });

type Answer = { status: number; body: Record<string, unknown> | null };

export type Mailbox = ReturnType<typeof createMailbox>;

/** Rejects if the server doesn't answer. */
type Request = (address: string, options: RequestInit) => Promise<{ status: number; text: string }>;

export function createMailbox(server: string, request: Request, now: () => number) {
  async function call(
    pairing: TvPairing,
    operation: 'state' | 'send' | 'cancel',
    content?: object,
  ): Promise<Answer | null> {
    const body = content ? JSON.stringify(content) : '';
    const at = now();
    try {
      const { status, text } = await request(`${server}${MAILBOX_PATH}/tv/${pairing.tv}/${operation}`, {
        method: content ? 'POST' : 'GET',
        headers: {
          'Content-Type': 'application/json',
          [AT_HEADER]: String(at),
          [SIG_HEADER]: mailboxSig(mailboxKey(pairing), operation, pairing.tv, at, body),
        },
        ...(content && { body }),
      });
      const json = parseJson(text);
      return { status, body: isRecord(json) ? json : null };
    } catch {
      return null;
    }
  }

  return {
    /** Null if the server's answer can't be used. */
    state: async (pairing: TvPairing): Promise<MailboxReply | null> => {
      const answer = await call(pairing, 'state');
      if (!answer) return { error: 'offline' };
      const { status, body } = answer;
      if (status === 410 && body?.error === 'forgotten') return { error: 'forgotten' };
      if (status !== 200 || !body) return null;

      const openMessage = (sealed: unknown) => {
        const opened = unseal(pairing, sealed, now());
        return opened.ok ? parseTvMessage(opened.body) : null;
      };
      const state = openMessage(body.state);
      const results = Array.isArray(body.results) ? body.results.map(openMessage) : [];
      return {
        state: state?.type === 'state' ? state.state : null,
        revision: state?.type === 'state' ? state.state.revision : null,
        queue: Array.isArray(body.queue)
          ? body.queue.filter((each) => isRecord(each) && typeof each.id === 'string')
          : null,
        results: results.filter((each) => each?.type === 'result'),
        seenAt: typeof body.seenAt === 'string' ? body.seenAt : null,
        waiting: Number(body.waiting) || 0,
        now: typeof body.now === 'string' ? body.now : null,
      };
    },

    /** For a message that may already have reached the TV, pass its `id`: the TV acts on each id only once. */
    send: async (pairing: TvPairing, message: RemoteMessage, id = messageId()): Promise<SendResult> => {
      const answer = await call(pairing, 'send', {
        message: seal(pairing, message, now(), id),
        ttl: mailboxTtl(message),
      });
      if (!answer) return { ok: false, error: 'offline' };
      if (answer.status === 200) return { ok: true, via: 'mailbox', id };
      const error = answer.body?.error;
      return { ok: false, error: typeof error === 'string' ? error : `http ${answer.status}` };
    },

    cancel: async (pairing: TvPairing, id: string): Promise<boolean> => {
      const answer = await call(pairing, 'cancel', { id });
      return answer?.status === 200 && answer.body?.cancelled === true;
    },
  };
}
