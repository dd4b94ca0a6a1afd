import { blobUrl, type PackFile } from '@/core/content/manifest';
import { isRunning, type PackDownloads, type PackProgress } from '@/core/content/pack-downloads';
import { type PackFiles, packFileName } from '@/core/content/packs';
import type { QuranPack } from '@/core/content/terms';
import { log } from '@/core/document/log';
import {
  isActive,
  type NextWait,
  type PendingPlay,
  type PlayerState,
  type PlayerStatus,
  type PlayRequest,
  type WaitReason,
} from '@/core/player/state';

export type QuranFlowPorts = {
  /** The voice that is to speak. */
  pack(): QuranPack;
  /** Loads what the voice needs beside its files; false when it can't be had. */
  prepare(): Promise<boolean>;
  isPrepared(): boolean;
  has(surah: number): boolean;
  downloads: Pick<PackDownloads, 'add' | 'manifest' | 'cachedManifest' | 'progress' | 'queued' | 'forget'>;
  server: string;
  /** How large the server says a file is; null when it doesn't say. */
  sizeAt(address: string): Promise<number | null>;
  open(play: PlayRequest): void;
  silence(): void;
  player(): PlayerState;
  /** What the player is at, as it would have to be asked for to go on there. */
  here(): PlayRequest;
  offline(): Promise<boolean>;
  now(): number;
  /** Told when something waits, or waits no more. */
  notify(waits: { pending: PendingPlay | null; next: NextWait | null }): void;
};

/** After a longer silence nothing starts by itself: nobody may be listening any more. */
const SILENCE_LIMIT_MS = 180_000;

/**
 * Serves a wish to hear a surah: from the phone, out of the network while it downloads, or once it is there. Sees to it
 * that the next one is there in time.
 */
export class QuranFlow {
  private pending: PendingPlay | null = null;
  /** The pending play whose file the downloads were asked for. */
  private asked: PendingPlay | null = null;
  private next: NextWait | null = null;
  /** When the network was missed last. */
  private missedAt = 0;
  private readonly streams = new Map<number, string>();
  /** Whether the last surah that was opened came out of the network. Its file may have come since. */
  private playsStream = false;
  private lastStatus: PlayerStatus = 'idle';
  /** The surah that streams on after one has ended. */
  private streamsOn = 0;
  private fetchedAhead = '';
  private seenNotice: PlayerState['notice'] = null;
  private readonly checking = new WeakSet<object>();

  constructor(private readonly ports: QuranFlowPorts) {}

  isStreaming = (surah: number) => this.streams.has(surah) && !this.ports.has(surah);

  /** The files of the phone, and what streams. */
  playerFiles = (files: PackFiles): PackFiles => ({
    has: (surah) => files.has(surah) || this.streams.has(surah),
    url: (surah) => {
      const stream = files.has(surah) ? undefined : this.streams.get(surah);
      this.playsStream = stream !== undefined;
      return stream ?? files.url(surah);
    },
    prelude: (which) => {
      const pack = this.ports.pack();
      const known = this.ports.downloads.cachedManifest(pack.id);
      const file = this.streams.size ? known?.find(({ name }) => name === pack.preludes?.[which]) : undefined;
      return files.prelude(which) ?? (file && this.addressOf(pack, file.name));
    },
  });

  async play(play: PlayRequest) {
    const { ports } = this;
    const { surah } = play;
    this.cancel();
    if (ports.isPrepared() && ports.has(surah)) return ports.open(play);
    const pack = ports.pack();
    const pending: PendingPlay = { ...play, why: 'coming' };
    this.wait({ pending });
    const told = ports.has(surah) ? null : ports.downloads.manifest(pack);
    const prepared = await ports.prepare();
    if (this.pending !== pending) return;
    if (!prepared) return this.checkNetwork(pending);
    if (ports.has(surah)) return this.openPending(pending);

    const manifest = await told;
    if (this.pending !== pending) return;
    if (!manifest) return this.missed(pending, 'offline');
    ports.downloads.add(pack, [surah]);
    this.asked = pending;
    this.downloadMoved();
    const address = await this.streamAddress(pack, surah, manifest);
    if (this.pending !== pending || !address) return;
    this.streams.set(surah, address);
    log('quran-stream', { pack: pack.id, surah });
    this.openPending(pending);
  }

  /** What is awaited begins so many ayahs further on. */
  stepPending(by: number) {
    if (this.pending) this.pending.ayah += by;
  }

  /** Tries again what had failed. */
  retry() {
    const { pending, next } = this;
    if (next) void this.goOn(next);
    else if (pending && pending.why !== 'coming') void this.play(pending);
  }

  /** To be called when the network is back: after a short gap, such as a tunnel, the recitation goes on. */
  networkBack() {
    const { pending, next, ports } = this;
    const missed = (next ?? pending)?.why === 'offline';
    if (missed && ports.now() - this.missedAt <= SILENCE_LIMIT_MS) this.retry();
  }

  cancel() {
    this.streamsOn = 0;
    this.wait({ pending: null, next: null });
  }

  /** Forgets what streams, too. */
  reset() {
    this.cancel();
    this.streams.clear();
  }

  playerMoved(state: PlayerState, continueNext: boolean) {
    const { downloads } = this.ports;
    const pack = this.ports.pack();
    const ahead = this.nextSurahWanted(state, continueNext);
    const key = `${pack.id}:${ahead}`;
    if (ahead && key !== this.fetchedAhead) {
      this.fetchedAhead = key;
      log('quran-fetch-ahead', { pack: pack.id, surah: ahead });
      downloads.add(pack, [ahead], true);
    }
    if (this.next && isActive(state)) this.wait({ next: null });
    const isNew = state.status !== this.lastStatus;
    this.lastStatus = state.status;
    if (isNew && state.status === 'error') this.brokeOff(state);
    const { notice } = state;
    if (notice?.kind !== 'next-missing' || state.status !== 'ended' || notice === this.seenNotice) return;
    this.seenNotice = notice;
    const { surah, from: ayah } = notice.items[0];
    void this.goOn({ surah, ayah, queue: this.ports.here().queue, from: state.surah });
  }

  /** To be called whenever a download has got on, or has stopped. */
  downloadMoved() {
    const { ports, pending, next } = this;
    if (pending && ports.isPrepared() && ports.has(pending.surah)) {
      if (pending.why === 'coming') this.openPending(pending);
      else this.wait({ pending: null });
    } else if (pending?.why === 'coming' && this.asked === pending) this.explain(pending);

    for (const surah of [...this.streams.keys()]) this.streamMoved(surah);

    if (next?.why !== 'coming') return;
    if (ports.has(next.surah)) this.nextCame(next);
    else this.explain(next);
  }

  /** The surah to come that isn't here yet, or 0. */
  private nextSurahWanted({ status, surah }: PlayerState, continueNext: boolean): number {
    if (!isActive({ status })) return 0;
    const { queue } = this.ports.here();
    if (queue) return queue.items.slice(queue.index + 1).find(this.isAway)?.surah ?? 0;
    return continueNext && surah < 114 && !this.ports.has(surah + 1) ? surah + 1 : 0;
  }

  private isAway = ({ surah }: { surah: number }) => !this.ports.has(surah);

  private openPending(pending: PendingPlay) {
    this.wait({ pending: null });
    this.ports.open(pending);
  }

  private openNext(next: NextWait) {
    this.wait({ next: null });
    this.ports.open(next);
  }

  private nextCame(next: NextWait) {
    const { ports } = this;
    const late = ports.now() - next.since > SILENCE_LIMIT_MS;
    if (!late && !isActive(ports.player())) return this.openNext(next);
    this.wait({ next: null });
    if (late) log('quran-next-late', { surah: next.surah });
  }

  // Streams

  private addressOf = (pack: QuranPack, name: string) => blobUrl(this.ports.server, pack.id, name);

  /** Where a surah streams from. A server with another size than it told has another file there. */
  private async streamAddress(pack: QuranPack, surah: number, manifest: readonly PackFile[] | null) {
    const file = manifest?.find(({ name }) => name === packFileName(pack, surah));
    if (!file) return null;
    const address = this.addressOf(pack, file.name);
    return (await this.ports.sizeAt(address)) === file.bytes ? address : null;
  }

  /** Goes on into a surah that isn't on the phone: at once where it can stream, else when it is there. */
  private async goOn({ surah, ayah, queue, from }: Pick<NextWait, 'surah' | 'ayah' | 'queue' | 'from'>) {
    const { ports } = this;
    const pack = ports.pack();
    const next: NextWait = { surah, ayah, queue, from, goesOn: true, why: 'coming', since: ports.now() };
    this.wait({ next });
    if (ports.has(surah)) return this.openNext(next);
    ports.downloads.add(pack, [surah]);
    const address = await this.streamAddress(pack, surah, ports.downloads.cachedManifest(pack.id));
    if (this.next !== next || !address) return;
    this.streams.set(surah, address);
    this.streamsOn = surah;
    log('quran-stream-next', { pack: pack.id, from, surah });
    this.openNext(next);
  }

  private streamMoved(surah: number) {
    const { ports } = this;
    const player = ports.player();
    const plays = player.surah === surah && isActive(player);
    if (ports.has(surah)) {
      this.streams.delete(surah);
      if (this.streamsOn === surah) this.streamsOn = 0;
      const waits = player.status === 'loading' || (player.status === 'playing' && !player.durationMs);
      if (!plays || player.prelude || !waits) return;
      log('quran-stream-to-file', { surah, ayah: player.ayah });
      ports.open(ports.here());
    } else if (plays && this.isRefused(surah)) {
      // What streams may not be what it should be, either.
      this.streamFailed(player, 'failed');
      ports.silence();
    }
  }

  private isRefused(surah: number) {
    const pack = this.ports.pack();
    const { status, failed } = this.ports.downloads.progress(pack.id);
    return status === 'error' && failed === packFileName(pack, surah);
  }

  private brokeOff(player: PlayerState) {
    const { ports } = this;
    if (this.pending) return; // something else was asked for meanwhile
    if (this.isStreaming(player.surah)) return this.streamFailed(player);
    // A file that can't be played is damaged, and is brought anew.
    if (this.playsStream || ports.downloads.forget(ports.pack(), player.surah)) void this.play(ports.here());
  }

  private streamFailed({ surah, reason }: PlayerState, why: WaitReason = 'coming') {
    const { ports } = this;
    const here = ports.here();
    const onward = this.streamsOn === surah;
    log('quran-stream-failed', { surah, reason });
    this.streams.delete(surah);
    this.streamsOn = 0;
    const wait = { ...here, why };
    if (onward && !here.queue) this.wait({ next: { ...wait, ayah: 1, from: surah - 1, since: ports.now() } });
    else {
      this.wait({ pending: wait });
      this.asked = wait;
    }
    if (why === 'coming') ports.downloads.add(ports.pack(), [surah]);
  }

  // Reasons

  private explain(of: PendingPlay | NextWait) {
    const { downloads, pack } = this.ports;
    const why = downloads.queued(pack(), of.surah) ? null : stopReason(downloads.progress(pack().id));
    if (why === 'failed') void this.checkNetwork(of);
    else if (why) this.missed(of, why);
  }

  private async checkNetwork(of: PendingPlay | NextWait) {
    if (this.checking.has(of)) return;
    this.checking.add(of);
    this.missed(of, (await this.ports.offline()) ? 'offline' : 'failed');
  }

  /** Tells why it can't be had. Of a playlist the parts that are here are heard all the same. */
  private missed(of: PendingPlay | NextWait, why: WaitReason) {
    const { pending, next } = this;
    const others = of.queue?.items.slice(of.queue.index).some((part) => !this.isAway(part));
    if (of === pending) {
      if (others) this.openPending(pending);
      else this.wait({ pending: { ...pending, why } });
    } else if (of === next) {
      if (others) this.openNext(next);
      else this.wait({ next: { ...next, why } });
    }
  }

  private wait(change: { pending?: PendingPlay | null; next?: NextWait | null }) {
    const { pending = this.pending, next = this.next } = change;
    if (pending === this.pending && next === this.next) return;
    const isMissed = (one: PendingPlay | NextWait | null) => one?.why === 'offline';
    if (!isMissed(this.next ?? this.pending) && isMissed(next ?? pending)) this.missedAt = this.ports.now();
    this.pending = pending;
    this.next = next;
    this.ports.notify({ pending, next });
  }
}

/** Why a download has stopped; null while it goes on. */
function stopReason(progress: PackProgress): WaitReason | null {
  if (isRunning(progress)) return null;
  return progress.status === 'offline' || progress.status === 'full' ? progress.status : 'failed';
}

/** How much of a file has arrived, in whole percent. */
export function filePercent({ current }: PackProgress, name: string): number {
  if (current?.name !== name || current.bytes <= 0) return 0;
  return Math.min(Math.floor((current.received / current.bytes) * 100), 100);
}
