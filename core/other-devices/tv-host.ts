import type { Settings } from '@/core/document/document';
import { isRecord, type UnknownRecord } from '@/core/json';
import type { RemoteMessage, TvState } from '@/core/tv/messages';
import type { TvIdentity } from '@/core/tv/pairing';
import { type RemoteEnvelope, seal, unseal } from '@/core/tv/seal';
import { applyPatch, patchIsStale } from './tv-patches';

type RemoteHostPorts = {
  identity: () => TvIdentity | null;
  state: () => TvState;
  settings: () => Settings;
  /** False when the TV can't take a change just now. */
  save: (settings: Settings) => boolean;
  /** Returns an error code if it failed. */
  command: (message: RemoteMessage) => string | undefined;
  now: () => number;
  log?: (event: string, detail: object) => void;
};

/** Runs on the TV: opens each message of a phone, handles it once, and returns the result. */
export class RemoteHost {
  private readonly seen = new Set<string>();

  constructor(private readonly ports: RemoteHostPorts) {}

  stateEnvelope = (): RemoteEnvelope | null => this.sealed({ type: 'state', state: this.ports.state() });

  /** Reads a message without handling it: its type and, for a valid settings change, the whole settings. */
  peek(envelope: unknown): { type: string; settings?: UnknownRecord } | null {
    const own = this.ports.identity();
    const opened = own && unseal(own, envelope, this.ports.now());
    if (!opened?.ok || this.seen.has(opened.id)) return null;
    const { type, base, settings } = isRecord(opened.body) ? opened.body : {};
    if (typeof type !== 'string') return { type: '' };
    const isTaken = type === 'patch' && isRecord(settings) && !patchIsStale(this.ports.settings(), { base });
    return isTaken ? { type, settings } : { type };
  }

  /** The envelopes to send back, in order. What can't be opened gets no answer. */
  handle(envelope: unknown): RemoteEnvelope[] {
    const { identity, now, log } = this.ports;
    const own = identity();
    if (!own) return [];
    const opened = unseal(own, envelope, now(), this.seen);
    if (!opened.ok) {
      if (opened.error !== 'tv' && opened.error !== 'shape') log?.('remote-refused', { error: opened.error });
      return [];
    }
    const { body, id } = opened;
    if (!isRecord(body) || typeof body.type !== 'string') return this.answer(id, 'invalid');
    const { type, action } = body;
    if (type === 'state' || type === 'result') return []; // only a TV sends these
    const before = this.stateEnvelope();
    log?.('remote-command', type === 'quran' ? { type, action } : { type });
    switch (type) {
      case 'hello':
        return before ? [before] : [];
      case 'patch': {
        const patched = applyPatch(this.ports.settings(), body);
        const error = patched.ok
          ? this.ports.save(patched.settings)
            ? undefined
            : 'refused'
          : patched.error;
        return [
          ...this.answer(id, error),
          ...[error ? before : this.stateEnvelope()].filter((each) => !!each),
        ];
      }
      case 'quran':
      case 'adhan':
      case 'screen':
      case 'hifz': {
        const error = this.ports.command(body as RemoteMessage);
        return [...this.answer(id, error), ...[this.stateEnvelope()].filter((each) => !!each)];
      }
      default:
        return this.answer(id, 'unknown');
    }
  }

  private answer(to: string, error?: string): RemoteEnvelope[] {
    const result = this.sealed({ type: 'result', to, ok: !error, ...(error && { error }) });
    return result ? [result] : [];
  }

  private sealed(message: RemoteMessage): RemoteEnvelope | null {
    const own = this.ports.identity();
    return own && seal(own, message, this.ports.now());
  }
}
