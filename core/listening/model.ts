import * as v from 'valibot';
import type { ModelRowInput } from '@/core/content/download-rows';
import { log } from '@/core/document/log';
import type { I18n } from '@/core/text/i18n';

export const MODEL_VERSION = 2;
export const MODEL_FILE = 'listener.int8.onnx';
export const CORPUS_FILE = 'phonemes.json';
/** A smaller file can't be the model. */
const MODEL_MIN_BYTES = 1_000_000;
/** The pauses between four attempts. */
const RETRY_MS = [2000, 5000, 10_000];

/** Names become file names, so none may lead out of the model's folder. */
const fileSchema = v.object({
  name: v.pipe(v.string(), v.regex(/^\w[\w.-]*$/)),
  bytes: v.pipe(v.number(), v.integer(), v.minValue(0)),
  sha256: v.pipe(v.string(), v.regex(/^[\da-f]{64}$/i)),
});
/** The hash of this version's corpus. It holds words of the Quran, which no server may change. */
const CORPUS_SHA256: string = require('../../data/built/corpus.json').sha256;
/** Needs each of the two files exactly once, and ignores others. */
const manifestSchema = v.object({
  files: v.pipe(
    v.array(fileSchema),
    v.filterItems(({ name }) => name === MODEL_FILE || name === CORPUS_FILE),
    v.length(2),
    v.someItem(({ name }) => name === MODEL_FILE),
    v.someItem(({ name, sha256 }) => name === CORPUS_FILE && sha256.toLowerCase() === CORPUS_SHA256),
  ),
});
type ModelFile = v.InferOutput<typeof fileSchema>;

export type ModelState = Pick<ModelRowInput, 'phase' | 'missingBytes' | 'received' | 'total' | 'failure'>;
export const UNKNOWN_MODEL: ModelState = {
  phase: 'checking',
  missingBytes: 0,
  received: 0,
  total: 0,
  failure: null,
};

type FileEnd = { is: 'done' | 'stopped' | 'offline' | 'refused' | 'full' | 'wrong' };

export type ModelPorts = {
  /** Asks the pack server for the list of files. Rejects if it doesn't answer. */
  fetchManifest(): Promise<unknown>;
  size(name: string): number | null;
  download(file: ModelFile, notify: (received: number) => void): { end: Promise<FileEnd>; stop(): void };
  remove(): void;
  /** Removes the files of other versions. */
  removeOld(): void;
  wait(ms: number): Promise<void>;
  notify(state: ModelState): void;
};

const FAILURES = { offline: 'network', refused: 'server', full: 'space', wrong: 'damaged' } as const;

/** Checks and downloads the files of the listening model. The download goes on when the screen is closed. */
export class ModelFiles {
  private state = UNKNOWN_MODEL;
  private manifest: readonly ModelFile[] | null = null;
  private checking: Promise<void> | null = null;
  /** Grows with each start and stop, so that the end of an older download is ignored. */
  private attempt = 0;
  private stopFile = () => {};

  constructor(private readonly ports: ModelPorts) {}

  modelPresent(): boolean {
    const { size } = this.ports;
    return (size(MODEL_FILE) ?? 0) > MODEL_MIN_BYTES && size(CORPUS_FILE) !== null;
  }

  /** Checks which files are missing. Asks the server only if any are. */
  check(): Promise<void> {
    this.checking ??= this.findMissing().finally(() => {
      this.checking = null;
    });
    return this.checking;
  }

  running = () => this.state.phase === 'downloading';

  async start() {
    if (!this.manifest) await this.check();
    if (!this.manifest || this.running() || this.state.phase === 'present') return;
    const run = ++this.attempt;
    const total = this.missingBytes();
    this.set({ phase: 'downloading', received: 0, total, failure: null });
    for (const wait of [...RETRY_MS, null]) {
      const end = await this.fetchAll(run);
      if (run !== this.attempt) return;
      if (end === 'done') return this.set({ phase: 'present', missingBytes: 0 });
      const hopeless = end === 'wrong' || end === 'full';
      if (wait === null || hopeless) {
        this.set({ phase: 'failed', failure: FAILURES[end], missingBytes: this.missingBytes() });
        if (end === 'wrong') this.manifest = null; // the server may have changed its files since this list
        return;
      }
      await this.ports.wait(wait);
      if (run !== this.attempt) return;
    }
  }

  /** Pauses the download. The next start continues it. */
  stop() {
    this.attempt++;
    this.stopFile();
    this.updatePhase();
  }

  remove() {
    this.attempt++;
    this.stopFile();
    this.ports.remove();
    this.set(UNKNOWN_MODEL);
    void this.check();
  }

  private async findMissing() {
    if (this.running()) return;
    this.ports.removeOld();
    if (this.modelPresent()) return this.set({ phase: 'present', missingBytes: 0 });
    if (this.state.phase === 'failed' && this.manifest) return;
    this.set({ phase: 'checking', failure: null });
    const answer = await this.ports.fetchManifest().then(
      (told) => v.safeParse(manifestSchema, told),
      () => null,
    );
    if (this.running()) return;
    this.manifest = answer?.success ? answer.output.files : null;
    if (answer && !answer.success) {
      log('model-list-refused', v.flatten(answer.issues));
      this.set({ failure: 'other' });
    }
    this.updatePhase();
  }

  private async fetchAll(run: number): Promise<keyof typeof FAILURES | 'done'> {
    let done = 0;
    for (const file of this.missingModelFiles()) {
      const { end, stop } = this.ports.download(file, (received) => {
        if (run === this.attempt) this.set({ received: done + received });
      });
      this.stopFile = stop;
      const { is } = await end;
      this.stopFile = () => {};
      if (run !== this.attempt || is === 'stopped') return 'offline';
      if (is !== 'done') return is;
      done += file.bytes;
    }
    return 'done';
  }

  private missingModelFiles = () =>
    (this.manifest ?? []).filter(({ name, bytes }) => this.ports.size(name) !== bytes);
  private missingBytes = () => this.missingModelFiles().reduce((sum, { bytes }) => sum + bytes, 0);

  private updatePhase() {
    const missingBytes = this.missingBytes();
    const here = missingBytes > 0 ? 'needed' : 'present';
    this.set({ phase: this.manifest ? here : 'offline', missingBytes });
  }

  private set(change: Partial<ModelState>) {
    this.state = { ...this.state, ...change };
    this.ports.notify(this.state);
  }
}

/** The message and button of a screen that needs the model; null if the model is there. */
export function modelNote(
  { phase, missingBytes, received, total, failure, waitingWifi }: ModelState & { waitingWifi: boolean },
  { t, bytes }: I18n,
): { text: string; button: string | null; failed: boolean } | null {
  if (waitingWifi && phase !== 'present' && phase !== 'downloading') {
    const text = t('listen.model.waiting', { size: bytes(missingBytes) });
    return { text, button: t('downloads.ask.go'), failed: false };
  }
  switch (phase) {
    case 'present':
      return null;
    case 'checking':
      return { text: t('update.checking'), button: null, failed: false };
    case 'offline': {
      const text = failure
        ? t('hifzR2.model.failed', { reason: t(`hifzR2.model.why.${failure}`) })
        : t('listen.model.offline');
      return { text, button: t('hifzR2.model.retry'), failed: true };
    }
    case 'downloading': {
      const text = t('listen.model.downloading', { received: bytes(received), size: bytes(total) });
      return { text, button: null, failed: false };
    }
    case 'failed': {
      const reason = t(`hifzR2.model.why.${failure ?? 'other'}`);
      const next = t(failure === 'damaged' ? 'hifzR2.model.afresh' : 'hifzR2.model.resumes');
      const text = `${t('hifzR2.model.failed', { reason })} ${next}`;
      return { text, button: t('hifzR2.model.retry'), failed: true };
    }
    case 'needed': {
      const text = t('listen.model.needed', { size: bytes(missingBytes) });
      return { text, button: t('listen.model.download'), failed: false };
    }
  }
}
