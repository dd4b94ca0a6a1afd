import {
  filesForSurahs,
  openingNames,
  type PackFile,
  type PackManifest,
  packFileNames,
  readManifest,
} from './manifest';
import { packFileName } from './packs';
import type { QuranPack } from './terms';

export type PackProgress = {
  pack: string;
  /** The last three are reasons why a download stopped. */
  status: 'idle' | 'checking' | 'running' | 'offline' | 'error' | 'full';
  /** Requested files that are on the phone, including those from earlier downloads. */
  done: number;
  total: number;
  bytesDone: number;
  /** 0 until the server's list is loaded. */
  bytesTotal: number;
  current: { name: string; received: number; bytes: number } | null;
  /** With the status "error": the file that couldn't be downloaded. */
  failed?: string;
  /** The user is downloading the whole voice, not only what they play or may play next. */
  whole: boolean;
};

type FileDownload = {
  end: Promise<{ is: 'done' | 'stopped' | 'offline' | 'full' | 'refused' | 'wrong' }>;
  stop(): void;
};

type PackPorts = {
  /** The pack server's list for a voice. Rejects if the server doesn't answer in time. */
  ask(pack: string): Promise<unknown>;
  has(pack: string, name: string): boolean;
  get(pack: string, file: PackFile, notify: (received: number) => void): FileDownload;
  remove(pack: string): void;
  /** Treats a file as missing, but keeps it until a new one replaces it. */
  forget(pack: string, name: string): void;
  /** Free bytes on the phone, null if unknown. */
  room(): Promise<number | null>;
  notify(progress: PackProgress): void;
  log(event: string, detail: object): void;
};

/** Bytes that must stay free on the phone after a download. */
export const FREE_MARGIN_BYTES = 100_000_000;

/** "now": the user pressed play. "whole": they download a voice. "ahead": they may need it next. */
type Urgency = 'now' | 'whole' | 'ahead';
const ORDER: readonly Urgency[] = ['now', 'whole', 'ahead'];

/** The files requested so far for a voice. `lacking` is one that the server doesn't have. */
type Run = { names: Set<string>; progress: PackProgress; lacking?: string };

/** `brokenAt`: how much of the file had come when its connection broke. */
type Want = { pack: QuranPack; name: string; urgency: Urgency; brokenAt?: number };

export const isRunning = ({ status }: PackProgress) => status === 'checking' || status === 'running';

/** Downloads the files of voices, one at a time, the most urgent first. */
export class PackDownloads {
  private wants: readonly Want[] = [];
  private working = false;
  private current: { want: Want; download: FileDownload } | null = null;
  private readonly runs = new Map<string, Run>();
  private readonly manifests = new Map<string, PackManifest>();
  private readonly forgotten = new Set<string>();

  constructor(private readonly ports: PackPorts) {}

  /** Downloads these surahs next; with `ahead` only after everything else. */
  add(pack: QuranPack, surahs: readonly number[], ahead = false) {
    this.want(pack, filesForSurahs(pack, surahs), ahead ? 'ahead' : 'now');
  }

  /** Downloads all missing files of a voice. */
  start(pack: QuranPack) {
    this.want(pack, packFileNames(pack), 'whole');
  }

  /** Stops the download of a voice. What the user has pressed play for still comes. */
  cancel(id: string) {
    const isPlayed = ({ pack, urgency }: Want) => pack.id === id && urgency === 'now';
    if (!this.wants.some(isPlayed)) return this.stop(id, 'idle');
    this.wants = this.wants.filter((want) => want.pack.id !== id || isPlayed(want));
    if (this.current?.want.pack.id === id && !isPlayed(this.current.want)) this.current.download.stop();
    this.notify(id, {});
  }

  remove(id: string) {
    this.stop(id, 'idle');
    this.ports.remove(id);
    this.notify(id, {});
  }

  /**
   * Marks the file of a surah that doesn't play as damaged, so that it can be downloaded again. False if there is no
   * file, or if that was tried before: then the file isn't to blame.
   */
  forget(pack: QuranPack, surah: number): boolean {
    const name = packFileName(pack, surah);
    const key = `${pack.id}/${name}`;
    if (this.forgotten.has(key) || !this.ports.has(pack.id, name)) return false;
    this.forgotten.add(key);
    this.ports.log('pack-file-damaged', { pack: pack.id, name });
    this.ports.forget(pack.id, name);
    return true;
  }

  progress = (id: string): PackProgress => this.runs.get(id)?.progress ?? idle(id);

  /** Ids of the voices that the user is downloading as a whole. */
  wholeVoices = (): string[] => [
    ...new Set(this.wants.flatMap(({ pack, urgency }) => (urgency === 'whole' ? [pack.id] : []))),
  ];

  queued = (pack: QuranPack, surah: number): boolean =>
    this.wants.some((want) => want.pack.id === pack.id && want.name === packFileName(pack, surah));

  /** The last loaded list, without asking the server. */
  cachedManifest = (id: string): PackManifest | null => this.manifests.get(id) ?? null;

  async manifest(pack: QuranPack): Promise<PackManifest | null> {
    const told = await this.listOf(pack);
    return typeof told === 'string' ? null : told;
  }

  private async listOf(pack: QuranPack): Promise<PackManifest | 'offline' | 'error'> {
    const { id } = pack;
    const known = this.manifests.get(id);
    if (known) return known;
    try {
      const manifest = readManifest(pack, await this.ports.ask(id));
      if (manifest) this.manifests.set(id, manifest);
      else this.ports.log('pack-list-refused', { pack: id });
      return manifest ?? 'error';
    } catch {
      return 'offline';
    }
  }

  private want(pack: QuranPack, names: readonly string[], urgency: Urgency) {
    const missing = names.filter((name) => !this.ports.has(pack.id, name));
    if (!missing.length) return;
    const isNew = ({ pack: { id }, name }: Want) => id !== pack.id || !missing.includes(name);
    const before = new Map(this.wants.filter((want) => !isNew(want)).map((want) => [want.name, want]));
    const wanted = missing.map((name): Want => {
      const known = before.get(name);
      if (known && ORDER.indexOf(known.urgency) <= ORDER.indexOf(urgency)) return known;
      return { pack, name, urgency };
    });
    const all = [...wanted, ...this.wants.filter(isNew)];
    this.wants = ORDER.flatMap((each) => all.filter((want) => want.urgency === each));

    const run = this.runs.get(pack.id);
    const goesOn = run && isRunning(run.progress);
    this.runs.set(pack.id, {
      ...(goesOn && run),
      names: new Set([...(goesOn ? run.names : []), ...names]),
      progress: goesOn ? run.progress : { ...idle(pack.id), status: 'checking' },
    });
    this.notify(pack.id, {});
    const { current } = this;
    if (current && urgency === 'now' && !this.isFirst(current.want)) current.download.stop(); // resumes later
    void this.work();
  }

  private isFirst = ({ pack, name }: Want) =>
    this.wants[0]?.pack.id === pack.id && this.wants[0].name === name;

  private async work() {
    if (this.working) return;
    this.working = true;
    while (this.wants.length) await this.bring(this.wants[0]);
    this.working = false;
  }

  private async bring(want: Want) {
    const { pack, name } = want;
    const { id } = pack;
    const manifest = await this.listOf(pack);
    if (!this.wants.includes(want)) return;
    if (typeof manifest === 'string') return this.stop(id, manifest);
    const file = manifest.find((each) => each.name === name);
    if (!file) {
      this.ports.log('pack-file-unknown', { pack: id, name });
      const run = this.runs.get(id);
      if (openingNames(pack).includes(name) || !run) return this.finish(want);
      if (want.urgency !== 'whole') return this.stop(id, 'error', name);
      run.lacking = name; // go on with the rest of the voice
      return this.finish(want);
    }
    const room = await this.ports.room();
    if (!this.wants.includes(want)) return;
    if (room !== null && room < file.bytes + FREE_MARGIN_BYTES) return this.stop(id, 'full');

    const current = (received: number) => ({ current: { name, received, bytes: file.bytes } });
    let received = 0;
    const download = this.ports.get(id, file, (now) => {
      received = now;
      this.notify(id, current(received));
    });
    this.current = { want, download };
    this.notify(id, { status: 'running', ...current(0) });
    const { is } = await download.end;
    this.current = null;
    if (is === 'done') return this.finish(want);
    if (is === 'stopped' || !this.wants.some((each) => each.name === name && each.pack.id === id)) return;
    // The connections of an app that is away for minutes break. Goes on as long as more comes each time.
    if (is === 'offline' && received > (want.brokenAt ?? 0)) {
      want.brokenAt = received;
      return;
    }
    this.ports.log('pack-download-failed', { pack: id, name, why: is });
    // The server may have a new recording since its list was loaded.
    if (is === 'wrong') this.manifests.delete(id);
    this.stop(id, is === 'offline' || is === 'full' ? is : 'error', name);
  }

  private finish({ pack: { id }, name }: Want) {
    this.wants = this.wants.filter((want) => want.pack.id !== id || want.name !== name);
    if (this.wants.some((want) => want.pack.id === id)) return this.notify(id, { current: null });
    const failed = this.runs.get(id)?.lacking;
    if (failed) this.manifests.delete(id); // the server may have it by the next try
    this.notify(id, { current: null, status: failed ? 'error' : 'idle', failed });
  }

  private stop(id: string, status: PackProgress['status'], failed?: string) {
    const running = this.wants.some(({ pack }) => pack.id === id);
    this.wants = this.wants.filter(({ pack }) => pack.id !== id);
    if (this.current?.want.pack.id === id) this.current.download.stop();
    if (running || status === 'idle') this.notify(id, { status, current: null, failed });
  }

  private notify(id: string, change: Partial<PackProgress>) {
    const run = this.runs.get(id) ?? { names: new Set<string>(), progress: idle(id) };
    const names = [...run.names];
    const files = this.manifests.get(id)?.filter(({ name }) => run.names.has(name)) ?? [];
    const sizeOf = (some: PackManifest) => some.reduce((sum, { bytes }) => sum + bytes, 0);
    const own = this.wants.filter(({ pack }) => pack.id === id);
    const progress = {
      ...run.progress,
      done: names.filter((name) => this.ports.has(id, name)).length,
      total: names.length,
      bytesDone: sizeOf(files.filter(({ name }) => this.ports.has(id, name))),
      bytesTotal: sizeOf(files),
      whole: own.length ? own.some(({ urgency }) => urgency === 'whole') : run.progress.whole,
      ...change,
    };
    this.runs.set(id, { ...run, progress });
    this.ports.notify(progress);
  }
}

const idle = (pack: string): PackProgress => ({
  pack,
  status: 'idle',
  done: 0,
  total: 0,
  bytesDone: 0,
  bytesTotal: 0,
  current: null,
  whole: false,
});
