import { chromium } from '@playwright/test';
import { build } from 'esbuild';
import { RecitationEngine } from '../recognition/engine/engine';
import type { WordState, WordVerdict } from '../recognition/judging/verdict';
import { encodePhonemes } from '../recognition/sound/spelling';
import { TOKENS } from '../recognition/sound/tokens';
import { corpus, corpusJson, index, recited, wordsOf } from '../recognition/testing/quran';
import { recording } from '../recognition/testing/recordings';
import { sessionWithoutModel, speak } from '../recognition/testing/speaker';
import { startServer } from '../services/server';
import { findChromium } from '../tools/chromium.mjs';
import { figure, median } from './figure';

const CHUNK = 7680;
const SECONDS = CHUNK / 16_000;
const ROUNDS = 5;

/** CPU time of this process in milliseconds, which other work on the machine hardly affects. */
const computed = () => process.cpuUsage().user / 1000;

/** The time of each step of a recitation, in the fastest of some rounds. */
async function steps(sound: Float32Array, checks: boolean) {
  const session = sessionWithoutModel(corpusJson, { structural: false });
  session.setMode(checks ? 'correction' : 'tracking');
  session.setExpected(checks ? { surah: 2, ayah: 1, ayahEnd: 286 } : null);
  const quickest: number[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    session.reset();
    let step = 0;
    const time = async (work: () => Promise<unknown>) => {
      const start = computed();
      await work();
      quickest[step] = Math.min(quickest[step++] ?? Infinity, computed() - start);
    };
    for (let at = 0; at < sound.length; at += CHUNK)
      await time(() => session.feed(sound.subarray(at, at + CHUNK)));
    await time(() => session.stop());
  }
  return quickest;
}

/** Recites every surah without a mistake, and counts the words that were judged wrong. */
function wrongWords() {
  let wrong = 0;
  for (const { n, firstWord, endWord } of corpus.surahs) {
    const engine = new RecitationEngine(corpus, index);
    engine.track(n, 1);
    const sounds = corpus.text.slice(corpus.wordStart[firstWord], corpus.wordStart[endWord]);
    const heard = (encodePhonemes(sounds) ?? []).map((id, i) => ({
      sym: TOKENS[id],
      frame: 5 * i,
      margin: 0.9,
    }));
    const judged = new Map<number, WordState>();
    const note = (verdicts: readonly WordVerdict[]) => {
      for (const { wordIndex, state } of verdicts) judged.set(wordIndex, state);
    };
    for (let i = 0; i < heard.length; i += 60)
      for (const event of engine.feed(heard.slice(i, i + 60), 5 * (i + 60)))
        if (event.type === 'verdicts') note(event.changes);
    note(engine.tracer?.verdicts(true) ?? []);
    const right = [...judged.values()].filter((state) => state === 'ok').length;
    wrong += endWord - firstWord - right;
  }
  return wrong;
}

/** Measures the whole recognition with the model, in the browser. */
async function inBrowser() {
  const server = await startServer();
  const browser = await chromium.launch({ executablePath: findChromium() });
  const page = await browser.newPage();
  const { outputFiles } = await build({
    entryPoints: ['bench/recognition.page.ts'],
    bundle: true,
    write: false,
    format: 'iife',
    globalName: 'bench',
    resolveExtensions: ['.web.ts', '.ts'],
  });
  await page.goto(`${server.address}/health`);
  await page.addScriptTag({ content: outputFiles[0].text });
  const sound = JSON.stringify(Array.from(recording('ikhlas')));
  const heard: { steps: number[]; recited: string[] } = await page.evaluate(`bench.listen(${sound})`);
  await browser.close();
  await server.close();
  return heard;
}

async function measure() {
  // The longest surah takes most time. The reciter switches to another one and back.
  const free = speak(2, recited(2, 270, 282), recited(36, 1, 12), 9, recited(2, 1, 20), recited(20, 1));
  const checked = speak(recited(2, 1, 30));
  for (const [name, sound, checks] of [
    ['following', free, false],
    ['checking', checked, true],
  ] as const) {
    const times = await steps(sound, checks);
    const share = times.reduce((sum, ms) => sum + ms, 0) / (times.length * SECONDS * 10);
    figure(`${name}: of the recitation's time`, share, '%', 10);
    figure(`${name}: the longest step`, Math.max(...times), 'ms', 50);
  }
  const mumbled = speak(wordsOf(2, 282).reverse().join('').slice(0, 40));
  figure('the end of a mumbled one', (await steps(mumbled, false)).at(-1) ?? 0, 'ms', 50);
  figure('words of the whole Quran judged wrong', wrongWords(), '', 0);

  const { steps: inPage, recited: named } = await inBrowser();
  figure('with the model, in the browser', median(inPage) / SECONDS / 10, '% of the time', 100);
  figure('ayahs of a recording that it named', named.length, '', Infinity, 4);
}

measure();
