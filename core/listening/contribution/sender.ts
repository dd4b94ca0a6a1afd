import { ed25519 } from '@noble/curves/ed25519.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex } from '@noble/hashes/utils.js';
import { log } from '@/core/document/log';
import { inPieces } from './in-pieces';
import { deleteMessage, MANIFEST_HEADER, manifestHeader } from './manifest';
import type { ContributionMeta, ContributorInvite } from './meta';
import { seal } from './seal';

export type ContributionSendState =
  | { kind: 'sealing' }
  | { kind: 'sending'; sent: number; total: number }
  | { kind: 'sent'; receipt: string }
  | { kind: 'failed'; reason: string };

type WithdrawResult = 'deleted' | 'refused' | 'clock' | 'failed' | 'not-sent';

type Answer = { status: number; text: string };

export type SendingPorts = {
  service: string;
  serviceKey: Uint8Array;
  random(count: number): Uint8Array;
  now(): number;
  /** Lets the app handle other events. */
  rest(): Promise<void>;
  invite(): ContributorInvite | null;
  /** The phone's own signing key; rejects when it can't be read. */
  secretKey(): Promise<Uint8Array>;
  read(id: string): ContributionMeta | null;
  write(meta: ContributionMeta): void;
  /** Whether the service may have the recording, though it never answered. */
  isUnanswered(id: string): boolean;
  setUnanswered(id: string, on: boolean): void;
  archive(id: string): Promise<Uint8Array>;
  remove(id: string): void;
  /** Rejects if the service doesn't answer. */
  upload(
    address: string,
    headers: Record<string, string>,
    body: Uint8Array,
    notify: (sent: number) => void,
  ): { end: Promise<Answer>; stop(): void };
  request(address: string, method: string, headers: Record<string, string>): Promise<Answer>;
  notify(id: string, state: ContributionSendState | null): void;
};

type Running = { stop(): void; end: Promise<ContributionSendState> };

export const receiptOf = (id: string) => id.slice(0, 6).toUpperCase();

/** Sends each recording once at a time, and deletes it from the service. Deleting cancels its upload. */
export class ContributionSender {
  private readonly running = new Map<string, Running>();

  constructor(private readonly ports: SendingPorts) {}

  sendContribution(id: string): Promise<ContributionSendState> {
    const running = this.running.get(id);
    if (running) return running.end;
    const run: Running = { stop: () => {}, end: Promise.resolve({ kind: 'sealing' }) };
    this.running.set(id, run);
    run.end = this.attempt(id, run)
      .catch((error): ContributionSendState => {
        log('contrib-upload-error', error);
        return { kind: 'failed', reason: 'network' };
      })
      .then((state) => {
        this.running.delete(id);
        this.ports.notify(id, state);
        return state;
      });
    return run.end;
  }

  async deleteContribution(id: string): Promise<WithdrawResult> {
    const { ports } = this;
    const running = this.running.get(id);
    running?.stop();
    await running?.end;
    const meta = ports.read(id);
    const mayBeThere = meta?.sent !== undefined || ports.isUnanswered(id);
    if (meta && mayBeThere && !meta.deletedOnServer) {
      const answer = await this.deleteOnService(id);
      if (answer !== 'deleted') {
        log('contrib-withdraw-kept', { id, answer });
        return answer;
      }
      ports.write({ ...meta, deletedOnServer: { at: new Date(ports.now()).toISOString() } });
    }
    ports.remove(id);
    ports.notify(id, null);
    return mayBeThere ? 'deleted' : 'not-sent';
  }

  private async attempt(id: string, run: Running): Promise<ContributionSendState> {
    const { ports } = this;
    let stopped = false;
    run.stop = () => {
      stopped = true;
    };
    const meta = ports.read(id);
    if (!meta) return { kind: 'failed', reason: 'missing' };
    if (meta.sent) return { kind: 'sent', receipt: meta.sent.receipt };
    const invite = ports.invite();
    if (!invite) return { kind: 'failed', reason: 'invite' };

    ports.notify(id, { kind: 'sealing' });
    const device = bytesToHex(ed25519.getPublicKey(await ports.secretKey()));
    const rest = async () => {
      await ports.rest();
      if (stopped) throw new Error('stopped');
    };
    const sealed = await seal(await ports.archive(id), ports.serviceKey, ports.random, rest);
    const digest = sha256.create();
    await inPieces(sealed, (piece) => digest.update(piece), rest);
    const { surah, from, to } = meta.range;
    const manifest = manifestHeader({
      v: 1,
      id,
      contributorId: invite.contributorId,
      invite: invite.code,
      device,
      consentVersion: meta.consent.version,
      createdAt: meta.createdAt,
      range: { surah, from, to },
      seconds: meta.audio.seconds,
      bytes: sealed.length,
      sha256: bytesToHex(digest.digest()),
    });

    const notify = (sent: number) => ports.notify(id, { kind: 'sending', sent, total: sealed.length });
    notify(0);
    const mayBeThere = ports.isUnanswered(id);
    ports.setUnanswered(id, true);
    const headers = { 'content-type': 'application/octet-stream', [MANIFEST_HEADER]: manifest };
    const upload = ports.upload(ports.service, headers, sealed, notify);
    run.stop = upload.stop;
    const { status, text } = await upload.end;
    log('contrib-upload', { id, status, bytes: sealed.length });
    const reason = status === 201 ? '' : errorOf(text) || `http-${status}`;
    if (reason && reason !== 'exists') {
      ports.setUnanswered(id, mayBeThere); // this answer tells nothing of an earlier upload
      return { kind: 'failed', reason };
    }
    const receipt = reason ? receiptOf(id) : String(JSON.parse(text).receipt);
    const sent = { at: new Date(ports.now()).toISOString(), receipt, bytes: sealed.length };
    ports.write({ ...(ports.read(id) ?? meta), sent });
    ports.setUnanswered(id, false);
    return { kind: 'sent', receipt };
  }

  private async deleteOnService(id: string): Promise<Exclude<WithdrawResult, 'not-sent'>> {
    const { ports } = this;
    try {
      const at = ports.now();
      const signature = bytesToHex(ed25519.sign(deleteMessage(id, at), await ports.secretKey()));
      const headers = { 'x-velmo-at': String(at), 'x-velmo-sig': signature };
      const { status, text } = await ports.request(`${ports.service}/${id}`, 'DELETE', headers);
      log('contrib-delete-server', { id, status });
      if (status === 200 || status === 404) return 'deleted';
      if (status !== 400 && status !== 401) return 'failed';
      return errorOf(text) === 'stale' ? 'clock' : 'refused';
    } catch (error) {
      log('contrib-delete-server-error', error);
      return 'failed';
    }
  }
}

function errorOf(text: string): string {
  try {
    return String(JSON.parse(text).error ?? '');
  } catch {
    return '';
  }
}
