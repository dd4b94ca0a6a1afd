import { Subscribers } from '@/core/subscribers';
import {
  PAGE_FONT_COUNT,
  PAGE_FONTS_VERSION,
  PALETTE,
  type PageInk,
  pageFontFamily,
  pageFontPath,
  withFirstSet,
} from './page-font-files';

export type PageFontState = 'loading' | 'ready' | 'failed';

/** The download of all pages: how many fonts are stored, and how the last download ended. */
export type AllPagesState = { have: number; total: number; status: 'idle' | 'running' | 'full' | 'failed' };

type Path = `documents/${string}` | `cache/${string}`;

export type PageFontPorts = {
  /** Downloads a file from the pack server. Null if that fails. */
  get(path: string): Promise<Uint8Array<ArrayBuffer> | null>;
  /** The SHA-256 that the app's own page table has for the page's font. */
  digestOf(page: number): Promise<string>;
  sha256(bytes: Uint8Array<ArrayBuffer>): Promise<string>;
  files: {
    size(path: Path): number | null;
    list(folder: Path): { name: string }[];
    readBytes(path: Path): Promise<Uint8Array<ArrayBuffer> | null>;
    writeBytes(path: Path, bytes: Uint8Array<ArrayBuffer>): Promise<void>;
    move(from: Path, to: Path): void;
    remove(path: Path): void;
    /** Free bytes on the device, or null if unknown. */
    room(): Promise<number | null>;
  };
  /** Makes the font usable under the family's name. */
  register(family: string, file: Path): Promise<void>;
  isRegistered(family: string): boolean;
  /** Frees a font. Null if the system can't do that. */
  unregister: ((family: string) => void) | null;
  log(event: string, detail: object): void;
};

const FONTS_FOLDER: Path = `documents/mushaf/qcf4-${PAGE_FONTS_VERSION}`;
const COLOURED_FOLDER: Path = `cache/mushaf-qcf4-${PAGE_FONTS_VERSION}`;
const fontFile = (page: number): Path => `${FONTS_FOLDER}/p${page}.ttf`;
const colouredFile = (page: number, ink: PageInk): Path => `${COLOURED_FOLDER}/p${page}-${ink}.ttf`;

const MIN_FREE_BYTES = 2 * 1024 * 1024;
const PARALLEL_DOWNLOADS = 3;
const MAX_FAILURES = 3;
/** More than the pages near the shown one, but few enough for the memory during a long reading. */
const MAX_REGISTERED = 24;

/** Downloads the font of a page when the page is first shown, and stores it. Can also download all of them. */
export class PageFonts {
  private readonly states = new Map<string, PageFontState>();
  private readonly loads = new Map<string, Promise<boolean>>();
  private readonly fetches = new Map<number, Promise<boolean>>();
  private readonly subscribers = new Subscribers();
  /** The pages whose stored font was verified since the app started. */
  private readonly checked = new Set<number>();
  /** The families in use, the most recent ones last. */
  private readonly wanted = new Set<string>();
  private all: AllPagesState | undefined;
  private status: AllPagesState['status'] = 'idle';
  /** Rises when a download of all pages starts or ends. Workers of an older run then stop. */
  private run = 0;

  constructor(private readonly ports: PageFontPorts) {}

  subscribe = this.subscribers.add;

  state = (page: number, ink: PageInk): PageFontState | null =>
    this.states.get(pageFontFamily(page, ink)) ?? null;

  /** Loads the font of a page, again if it failed before. True if the page can be drawn. */
  ensurePageFont = (page: number, ink: PageInk): Promise<boolean> => {
    const family = pageFontFamily(page, ink);
    this.markWanted(family);
    if (this.states.get(family) === 'ready') return Promise.resolve(true);
    const running = this.loads.get(family);
    if (running) return running;
    const load = this.load(page, ink).then((ready) => {
      this.loads.delete(family);
      this.states.set(family, ready ? 'ready' : 'failed');
      this.subscribers.notify();
      return ready;
    });
    this.loads.set(family, load);
    this.states.set(family, 'loading');
    this.subscribers.notify();
    return load;
  };

  allPagesState = (): AllPagesState => {
    this.all ??= { have: this.count(), total: PAGE_FONT_COUNT, status: this.status };
    return this.all;
  };

  fetchAllPages = () => {
    if (this.allPagesState().status === 'running') return;
    this.run += 1;
    this.setAll('running');
    const pages = Array.from({ length: PAGE_FONT_COUNT }, (_, at) => at + 1).filter(
      (page) => !this.has(page),
    );
    const work = { run: this.run, pages, failures: 0 };
    const workers = Array.from({ length: PARALLEL_DOWNLOADS }, () => this.runWorker(work));
    void Promise.all(workers).then(() => this.endRun(work.run, 'idle'));
  };

  /** Goes on with a download of all pages that has failed. */
  resumeAllPages = () => {
    if (this.status === 'failed') this.fetchAllPages();
  };

  stopAllPages = () => {
    if (this.allPagesState().status !== 'running') return;
    this.run += 1;
    this.setAll('idle');
  };

  /** Deletes all stored fonts. Pages that are already drawn keep theirs until the app restarts. */
  removeAllPages = () => {
    this.run += 1;
    for (const folder of [FONTS_FOLDER, COLOURED_FOLDER]) {
      try {
        this.ports.files.remove(folder);
      } catch (error) {
        this.ports.log('page-fonts-remove-failed', { error: String(error) });
      }
    }
    for (const family of this.states.keys())
      if (!this.ports.isRegistered(family) && !this.loads.has(family)) this.states.delete(family);
    this.setAll('idle');
  };

  private markWanted(family: string) {
    this.wanted.delete(family);
    this.wanted.add(family);
    const [oldest] = this.wanted;
    const { unregister } = this.ports;
    if (!unregister || this.wanted.size <= MAX_REGISTERED || this.loads.has(oldest)) return;
    this.wanted.delete(oldest);
    this.states.delete(oldest);
    unregister(oldest);
  }

  private async load(page: number, ink: PageInk): Promise<boolean> {
    const family = pageFontFamily(page, ink);
    try {
      if (this.ports.isRegistered(family)) return true;
      if (!(await this.fetch(page))) return false;
      await this.ports.register(family, await this.writeColouredCopy(page, ink));
      return true;
    } catch (error) {
      this.ports.log('page-font-failed', { page, ink, error: String(error) });
      return false;
    }
  }

  /** Stores a copy of the page's font in the colours of the ink, and returns its path. */
  private async writeColouredCopy(page: number, ink: PageInk): Promise<Path> {
    const { files } = this.ports;
    const copy = colouredFile(page, ink);
    if (files.size(copy) === files.size(fontFile(page))) return copy;
    const font = await files.readBytes(fontFile(page));
    const inked = font && withFirstSet(font, PALETTE[ink]);
    if (!inked) {
      files.remove(fontFile(page));
      throw new Error('not a colour page font');
    }
    await files.writeBytes(copy, inked);
    return copy;
  }

  private has = (page: number) => this.ports.files.size(fontFile(page)) !== null;

  private fetch(page: number): Promise<boolean> {
    if (this.checked.has(page) && this.has(page)) return Promise.resolve(true);
    const running = this.fetches.get(page);
    if (running) return running;
    const fetch = this.download(page).finally(() => this.fetches.delete(page));
    this.fetches.set(page, fetch);
    return fetch;
  }

  /** Stores the font only if its digest is right: another font could draw any other words. */
  private async download(page: number): Promise<boolean> {
    const { files, log } = this.ports;
    const began = Date.now();
    const part: Path = `${FONTS_FOLDER}/p${page}.part`;
    try {
      if (this.has(page)) {
        if (await this.hasDigestOf(page, await files.readBytes(fontFile(page)))) return true;
        log('page-font-not-kept', { page });
        for (const path of [fontFile(page), colouredFile(page, 'plain'), colouredFile(page, 'tajweed')])
          files.remove(path);
      }
      const font = await this.ports.get(pageFontPath(page));
      if (!font) throw new Error('no answer');
      if (!(await this.hasDigestOf(page, font))) throw new Error('another font');
      await files.writeBytes(part, font);
      files.move(part, fontFile(page));
      if (this.status !== 'running') this.all = undefined; // count them again
      log('page-font-fetched', { page, bytes: font.length, ms: Date.now() - began });
      return true;
    } catch (error) {
      log('page-font-failed', { page, error: String(error) });
      return false;
    }
  }

  private async hasDigestOf(page: number, font: Uint8Array<ArrayBuffer> | null): Promise<boolean> {
    const { digestOf, sha256 } = this.ports;
    const fits = font !== null && (await sha256(font)) === (await digestOf(page));
    if (fits) this.checked.add(page);
    return fits;
  }

  private async runWorker(work: { run: number; pages: number[]; failures: number }) {
    for (let page = work.pages.shift(); page && work.run === this.run; page = work.pages.shift()) {
      const room = await this.ports.files.room();
      if (room !== null && room < MIN_FREE_BYTES) return this.endRun(work.run, 'full');
      const fetched = await this.fetch(page);
      if (work.run !== this.run) return;
      if (fetched) {
        work.failures = 0;
        const { have } = this.allPagesState();
        this.setAll('running', have + 1);
        continue;
      }
      work.failures += 1;
      if (work.failures >= MAX_FAILURES) return this.endRun(work.run, 'failed');
      work.pages.push(page);
    }
  }

  private endRun(run: number, status: AllPagesState['status']) {
    if (run !== this.run) return;
    this.run += 1;
    this.setAll(status);
    this.ports.log('page-fonts-all', { status, have: this.allPagesState().have });
  }

  private setAll(status: AllPagesState['status'], have = this.count()) {
    this.status = status;
    this.all = { have, total: PAGE_FONT_COUNT, status };
    this.subscribers.notify();
  }

  private count(): number {
    try {
      const pages = this.ports.files.list(FONTS_FOLDER);
      return pages.filter(({ name }) => /^p\d+\.ttf$/.test(name)).length;
    } catch {
      return 0;
    }
  }
}
