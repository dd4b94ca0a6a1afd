import type { Page } from '@playwright/test';
import { build } from 'esbuild';
import type { quran } from '@/src/player/quran';

// Runs the app's player in an empty page and measures its sound, to compare what is heard with what is highlighted.

type Seen = { at: number; surah: number; ayah: number; word: number; prelude: string | null; status: string };

declare global {
  interface Window {
    quran: typeof quran;
    /** The start time of each tone. */
    heard: number[];
    seen: Seen[];
    now(): number;
    played: Set<HTMLMediaElement>;
  }
}

/** Call this before opening the app, so that `sounding` works. */
export const listenIn = (page: Page) =>
  page.addInitScript(() => {
    const { play } = HTMLMediaElement.prototype;
    window.played = new Set();
    HTMLMediaElement.prototype.play = function () {
      window.played.add(this);
      return play.call(this);
    };
  });

/** The files that are playing now. */
export const sounding = (page: Page) =>
  page.evaluate(() =>
    [...window.played]
      .filter(({ paused, currentTime }) => !paused && currentTime > 0)
      .map(({ src }) => src.slice(src.lastIndexOf('/') + 1)),
  );

/** Keeps the recitations from arriving until the returned function is called. */
export async function holdRecitations(page: Page): Promise<() => void> {
  let send = () => {};
  const sent = new Promise<void>((resolve) => {
    send = resolve;
  });
  await page.route('**/recitations/**/*.mp3', async (route) => {
    await sent;
    await route.continue();
  });
  return send;
}

let script: Promise<string> | undefined;

/** Bundles for the browser, with `.web` files first. */
async function bundle(): Promise<string> {
  const { outputFiles } = await build({
    stdin: {
      contents: `import { quran } from '@/src/player/quran';
        import { settings } from '@/src/state/settings';
        import { files } from '@/src/platform/files';
        Object.assign(window, { quran, settings, opened: files.open() });`,
      resolveDir: '.',
      loader: 'ts',
    },
    bundle: true,
    write: false,
    // Long texts that the player doesn't need.
    external: ['layers/*', 'cities.json', 'mushaf-pages.json'].map((name) => `../../data/built/${name}`),
    charset: 'utf8',
    alias: { 'react-native': 'react-native-web' },
    resolveExtensions: ['.web.tsx', '.web.ts', '.web.js', '.tsx', '.ts', '.js', '.json'],
    mainFields: ['browser', 'module', 'main'],
    define: {
      __DEV__: 'false',
      global: 'window',
      'process.env': '{}',
      'process.env.EXPO_OS': '"web"',
      'process.env.NODE_ENV': '"production"',
    },
    loader: { '.js': 'jsx', '.mp3': 'empty', '.png': 'empty', '.ttf': 'empty' },
    logLevel: 'error',
  });
  return outputFiles[0].text;
}

/** Records the start of each tone by the audio clock, in the audio thread. */
const METER = `registerProcessor('meter', class extends AudioWorkletProcessor {
  quiet = 0;
  process([[samples]]) {
    let loudest = 0;
    for (const sample of samples ?? []) loudest = Math.max(loudest, Math.abs(sample));
    if (loudest > 0.03 && this.quiet > 0.03) this.port.postMessage(currentTime * 1000);
    this.quiet = loudest < 0.03 ? this.quiet + 128 / sampleRate : 0;
    return true;
  }
})`;

async function measure(meter: string) {
  const context = new AudioContext();
  await context.audioWorklet.addModule(URL.createObjectURL(new Blob([meter], { type: 'text/javascript' })));
  const ear = new AudioWorkletNode(context, 'meter');
  ear.connect(context.destination);
  window.heard = [];
  window.seen = [];
  window.now = () => context.currentTime * 1000;
  ear.port.onmessage = ({ data }) => window.heard.push(data);
  const Plain = window.Audio;
  window.Audio = class extends Plain {
    constructor(source?: string) {
      super(source);
      context.createMediaElementSource(this).connect(ear);
    }
  };
}

/** Opens the empty page, and clicks it, since the browser plays no sound before. */
export async function openRecitation(page: Page, address: string) {
  const bare = `${address}/bare`;
  await page.route(bare, (route) =>
    route.fulfill({ contentType: 'text/html', body: '<link rel="icon" href="data:,"><p>Listening</p>' }),
  );
  await page.goto(bare);
  await page.evaluate(measure, METER);
  script ??= bundle();
  await page.addScriptTag({ content: await script });
  await page.mouse.click(5, 5);
  await page.evaluate(async () => {
    await (window as never as { opened: Promise<void> }).opened;
    window.quran.subscribe(() => {
      const { surah, ayah, word, prelude, status } = window.quran.read().player;
      const last = window.seen.at(-1);
      const same =
        last?.surah === surah && last.ayah === ayah && last.word === word && last.prelude === prelude;
      if (!same || last?.status !== status)
        window.seen.push({ at: window.now(), surah, ayah, word, prelude, status });
    });
  });
}

/** Plays a surah to its end, without the opening words. */
export async function hearSurah(page: Page, surah: number, rate: 0.75 | 0.9 | 1 | 1.25 | 1.5) {
  await page.evaluate(
    ([surah, rate]) => {
      window.seen.length = 0;
      window.quran.setRate(rate);
      window.quran.play(surah);
    },
    [surah, rate] as const,
  );
  await page.waitForFunction(() => window.quran.read().player.prelude);
  await page.evaluate(() => window.quran.seekAyah(1));
  await page.waitForFunction((of) => window.seen.some((each) => each.surah === of + 1), surah);
}

/** How much later each word was heard than highlighted, in milliseconds. */
export const wordLags = (page: Page, surah: number) =>
  page.evaluate((of) => {
    const words = window.seen.filter((each) => each.surah === of && each.word > 0);
    return words.map(({ at }) => {
      const lags = window.heard.map((tone) => tone - at);
      return Math.round(lags.reduce((best, lag) => (Math.abs(lag) < Math.abs(best) ? lag : best)));
    });
  }, surah);
