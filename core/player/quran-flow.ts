import { blobUrl, type PackFile } from '@/core/content/manifest';
import { isRunning, type PackDownloads, type PackProgress } from '@/core/content/pack-downloads';
import { type PackFiles, packFileName } from '@/core/content/packs';
import type { QuranPack } from '@/core/content/terms';
import { log } from '@/core/document/log';
import type { Portion } from '@/core/quran/units';
import type { CurrentVoice } from './current-voice';
import {
  isActive,
  type NextWait,
  type PendingPlay,
  type PlayerState,
  type PlayRequest,
  type WaitReason,
} from './state';

export type QuranFlowPorts = {
  voice: Pick<CurrentVoice, 'pack' | 'has' | 'isPrepared' | 'prepare'>;
  downloads: Pick<PackDownloads, 'add' | 'manifest' | 'cachedManifest' | 'progress' | 'queued' | 'forget'>;
  server: string;
  /** The size of a file on the server, or null if the server doesn't say. */
  sizeAt(address: string): Promise<number | null>;
  open(play: PlayRequest): void;
  silence(): void;
  player(): PlayerState;
  /** The request that would play on from where the player is. */
  currentRequest(): PlayRequest;
  offline(): Promise<boolean>;
  now(): number;
  /** Called when a request starts or stops waiting. */
  notify(waits: { pending: PendingPlay | null; next: NextWait | null }): void;
};

/** After a longer silence nothing starts by itself: the user may have stopped listening. */
const SILENCE_LIMIT_MS = 180_000;

/**
 * Serves each request to play a surah: from the phone, else from the network while it downloads, else once it is
 * downloaded. Downloads the next surah ahead of time.
 */
export class QuranFlow {
  private pending: PendingPlay | null = null;
  /** The request that can't stream, and waits for its download. */
  private downloading: PendingPlay | NextWait | null = null;
  private next: NextWait | null = null;
  private offlineSince = 0;
  private readonly streams = new Map<number, string>();
  /** Whether the last surah was opened as a stream. Its file may be on the phone by now. */
  private lastWasStream = false;
  /** The surah that streams as the continuation of the one before, or 0. */
  private followingStream = 0;
  private fetchedAhead = '';
  private readonly checking = new WeakSet<object>();

  constructor(private readonly ports: QuranFlowPorts) {}

  isStreaming = (surah: number) => this.streams.has(surah) && !this.ports.voice.has(surah);

  /** The files on the phone, and the streams. */
  playerFiles = (files: PackFiles): PackFiles => ({
    has: (surah) => files.has(surah) || this.streams.has(surah),
    url: (surah) => {
      const stream = files.has(surah) ? undefined : this.streams.get(surah);
      this.lastWasStream = stream !== undefined;
      return stream ?? files.url(surah);
    },
    prelude: (which) => {
      const { pack } = this.ports.voice;
      const manifest = this.ports.downloads.cachedManifest(pack.id);
      const file = this.streams.size
        ? manifest?.find(({ name }) => name === pack.preludes?.[which])
        : undefined;
      return files.prelude(which) ?? (file && this.addressOf(pack, file.name));
    },
  });

  async play(play: PlayRequest) {
    const { ports } = this;
    const { surah } = play;
    this.cancel();
    if (ports.voice.isPrepared && ports.voice.has(surah)) return ports.open(play);
    const { pack } = ports.voice;
    const pending: PendingPlay = { ...play, why: 'coming' };
    this.setWaiting({ pending });
    const manifestRequest = ports.voice.has(surah) ? null : ports.downloads.manifest(pack);
    const prepared = await ports.voice.prepare();
    if (this.pending !== pending) return;
    if (!prepared) return this.checkNetwork(pending);
    if (ports.voice.has(surah)) return this.openPending(pending);

    const manifest = await manifestRequest;
    if (this.pending !== pending) return;
    ports.downloads.add(pack, [surah]);
    const address = await this.streamAddress(pack, surah, manifest);
    if (this.pending !== pending) return;
    if (!address) return this.waitForDownload(pending);
    this.streams.set(surah, address);
    log('quran-stream', { pack: pack.id, surah });
    this.openPending(pending);
  }

  /** Moves the start of the pending request by some ayahs. */
  stepPending(by: number) {
    if (this.pending) this.pending.ayah += by;
  }

  /** Tries a failed request again. */
  retry() {
    const { pending, next } = this;
    if (next) void this.playNext(next);
    else if (pending && pending.why !== 'coming') void this.play(pending);
  }

  /** Call this when the network is back. Goes on after a short gap, such as a tunnel, and gives up after a longer one. */
  networkBack() {
    const { pending, next, ports } = this;
    if ((next ?? pending)?.why !== 'offline') return;
    if (ports.now() - this.offlineSince <= SILENCE_LIMIT_MS) return this.retry();
    const why = 'failed';
    this.setWaiting({ pending: pending && { ...pending, why }, next: next && { ...next, why } });
  }

  cancel() {
    this.followingStream = 0;
    this.setWaiting({ pending: null, next: null });
  }

  /** Cancels, and forgets the streams. */
  reset() {
    this.cancel();
    this.streams.clear();
  }

  // What the player tells

  /** Call this at each change while a surah plays. Downloads the one that comes next, and ends a wait for another. */
  lookAhead(surah: number, continueNext: boolean) {
    const { downloads, voice } = this.ports;
    const ahead = this.missingNextSurah(surah, continueNext);
    const key = `${voice.pack.id}:${ahead}`;
    if (ahead && key !== this.fetchedAhead) {
      this.fetchedAhead = key;
      log('quran-fetch-ahead', { pack: voice.pack.id, surah: ahead });
      downloads.add(voice.pack, [ahead], true);
    }
    this.setWaiting({ next: null }); // something else plays instead
  }

  /** Call this when the player has ended, because the next part has no file. */
  playMissing({ surah, from: ayah }: Portion) {
    const { ports } = this;
    void this.playNext({ surah, ayah, queue: ports.currentRequest().queue, from: ports.player().surah });
  }

  /** Plays on into a surah that isn't on the phone: at once if it can stream, else once it is downloaded. */
  private async playNext({ surah, ayah, queue, from }: Pick<NextWait, 'surah' | 'ayah' | 'queue' | 'from'>) {
    const { ports } = this;
    const { pack } = ports.voice;
    const next: NextWait = { surah, ayah, queue, from, goesOn: true, why: 'coming', since: ports.now() };
    this.setWaiting({ next });
    if (ports.voice.has(surah)) return this.openNext(next);
    ports.downloads.add(pack, [surah]);
    const address = await this.streamAddress(pack, surah, ports.downloads.cachedManifest(pack.id));
    if (this.next !== next) return;
    if (!address) return this.waitForDownload(next);
    this.streams.set(surah, address);
    this.followingStream = surah;
    log('quran-stream-next', { pack: pack.id, from, surah });
    this.openNext(next);
  }

  /** Call this when the player can't play its surah. Gets it anew, or waits for the user if it was paused. */
  playerFailed(wasPaused: boolean) {
    const { ports } = this;
    const player = ports.player();
    if (this.pending) return; // the user has asked for something else meanwhile
    if (wasPaused) {
      // Waits for the user: it must not play by itself once it is downloaded.
      if (!this.lastWasStream) ports.downloads.forget(ports.voice.pack, player.surah);
      this.streams.delete(player.surah);
      return this.setWaiting({ pending: { ...ports.currentRequest(), why: 'failed' } });
    }
    if (this.isStreaming(player.surah)) return this.streamFailed(player);
    // A file that can't be played is damaged, and is downloaded again.
    if (this.lastWasStream || ports.downloads.forget(ports.voice.pack, player.surah))
      void this.play(ports.currentRequest());
  }

  // Waiting

  /** Until this is called a failed download doesn't count: a full phone can still stream. */
  private waitForDownload(request: PendingPlay | NextWait) {
    this.downloading = request;
    this.downloadMoved();
  }

  /** Call this whenever a download has progressed or stopped. */
  downloadMoved() {
    const { ports, pending, next } = this;
    if (pending && ports.voice.isPrepared && ports.voice.has(pending.surah)) {
      if (pending.why === 'coming') this.openPending(pending);
      else this.setWaiting({ pending: null });
    } else if (pending?.why === 'coming' && this.downloading === pending) this.checkDownload(pending);

    for (const surah of [...this.streams.keys()]) this.updateStream(surah);

    if (next?.why !== 'coming') return;
    if (ports.voice.has(next.surah)) this.openNextUnlessLate(next);
    else if (this.downloading === next) this.checkDownload(next);
  }

  /** The next surah that has to be downloaded, or 0. */
  private missingNextSurah(surah: number, continueNext: boolean): number {
    const { queue } = this.ports.currentRequest();
    if (queue) return queue.items.slice(queue.index + 1).find(this.isMissing)?.surah ?? 0;
    return continueNext && surah < 114 && !this.ports.voice.has(surah + 1) ? surah + 1 : 0;
  }

  private isMissing = ({ surah }: { surah: number }) => !this.ports.voice.has(surah);

  private openPending(pending: PendingPlay) {
    this.setWaiting({ pending: null });
    this.ports.open(pending);
  }

  private openNext(next: NextWait) {
    this.setWaiting({ next: null });
    this.ports.open(next);
  }

  private openNextUnlessLate(next: NextWait) {
    const { ports } = this;
    const isLate = ports.now() - next.since > SILENCE_LIMIT_MS;
    if (!isLate && !isActive(ports.player())) return this.openNext(next);
    this.setWaiting({ next: null });
    if (isLate) log('quran-next-late', { surah: next.surah });
  }

  // Streams

  private addressOf = (pack: QuranPack, name: string) => blobUrl(this.ports.server, pack.id, name);

  /** Returns the address to stream a surah from. Null if another file is there, with another size than the manifest's. */
  private async streamAddress(pack: QuranPack, surah: number, manifest: readonly PackFile[] | null) {
    const file = manifest?.find(({ name }) => name === packFileName(pack, surah));
    if (!file) return null;
    const address = this.addressOf(pack, file.name);
    return (await this.ports.sizeAt(address)) === file.bytes ? address : null;
  }

  private updateStream(surah: number) {
    const { ports } = this;
    const player = ports.player();
    const isCurrent = player.surah === surah && isActive(player);
    if (ports.voice.has(surah)) {
      this.streams.delete(surah);
      if (this.followingStream === surah) this.followingStream = 0;
      const isLoading = player.status === 'loading' || (player.status === 'playing' && !player.durationMs);
      if (!isCurrent || player.prelude || !isLoading) return;
      log('quran-stream-to-file', { surah, ayah: player.ayah });
      ports.open(ports.currentRequest());
    } else if (isCurrent && this.isRefused(surah)) {
      // The downloaded file was wrong, so the stream may be wrong, too.
      this.streamFailed(player, 'failed');
      ports.silence();
    }
  }

  private isRefused(surah: number) {
    const { pack } = this.ports.voice;
    const { status, failed } = this.ports.downloads.progress(pack.id);
    return status === 'error' && failed === packFileName(pack, surah);
  }

  private streamFailed({ surah, reason }: PlayerState, why: WaitReason = 'coming') {
    const { ports } = this;
    const request = ports.currentRequest();
    const wasContinuation = this.followingStream === surah;
    log('quran-stream-failed', { surah, reason });
    this.streams.delete(surah);
    this.followingStream = 0;
    if (wasContinuation && !request.queue) {
      const next: NextWait = { ...request, why, from: surah - 1, since: ports.now() };
      this.setWaiting({ next });
      this.downloading = next;
    } else {
      const pending: PendingPlay = { ...request, why };
      this.setWaiting({ pending });
      this.downloading = pending;
    }
    if (why === 'coming') ports.downloads.add(ports.voice.pack, [surah]);
  }

  // Reasons

  private checkDownload(request: PendingPlay | NextWait) {
    const { downloads, voice } = this.ports;
    const why = downloads.queued(voice.pack, request.surah)
      ? null
      : stopReason(downloads.progress(voice.pack.id));
    if (why === 'failed') void this.checkNetwork(request);
    else if (why) this.setFailed(request, why);
  }

  private async checkNetwork(request: PendingPlay | NextWait) {
    if (this.checking.has(request)) return;
    this.checking.add(request);
    this.setFailed(request, (await this.ports.offline()) ? 'offline' : 'failed');
  }

  /** Shows why a request can't be played. If it is a playlist, plays its parts that are on the phone instead. */
  private setFailed(request: PendingPlay | NextWait, why: WaitReason) {
    const { pending, next } = this;
    const hasPlayablePart = request.queue?.items
      .slice(request.queue.index)
      .some((part) => !this.isMissing(part));
    if (request === pending) {
      if (hasPlayablePart) this.openPending(pending);
      else this.setWaiting({ pending: { ...pending, why } });
    } else if (request === next) {
      if (hasPlayablePart) this.openNext(next);
      else this.setWaiting({ next: { ...next, why } });
    }
  }

  private setWaiting(change: { pending?: PendingPlay | null; next?: NextWait | null }) {
    const { pending = this.pending, next = this.next } = change;
    if (pending === this.pending && next === this.next) return;
    const isOffline = (request: PendingPlay | NextWait | null) => request?.why === 'offline';
    if (!isOffline(this.next ?? this.pending) && isOffline(next ?? pending))
      this.offlineSince = this.ports.now();
    this.pending = pending;
    this.next = next;
    this.ports.notify({ pending, next });
  }
}

/** Why a download has stopped; null while it is running. */
function stopReason(progress: PackProgress): WaitReason | null {
  if (isRunning(progress)) return null;
  return progress.status === 'offline' || progress.status === 'full' ? progress.status : 'failed';
}

/** How much of a file has arrived, in whole percent. */
export function filePercent({ current }: PackProgress, name: string): number {
  if (current?.name !== name || current.bytes <= 0) return 0;
  return Math.min(Math.floor((current.received / current.bytes) * 100), 100);
}
