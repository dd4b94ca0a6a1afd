import { createHash, randomUUID } from 'node:crypto';
import { createReadStream, readFileSync } from 'node:fs';
import { mkdir, readFile, rename, stat, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { setImmediate } from 'node:timers/promises';
import { QURAN_PACKS } from '@/core/content/built-in-voices';
import { type AyahCue, packFileName, type WordTimeline } from '@/core/content/packs';
import type { QuranPack } from '@/core/content/terms';
import { readTimings, type TimingsFile } from '@/core/player/timings';
import { addedPacks } from './catalog';
import { serveFile } from './folder';
import type { Service } from './service';
import { type Tone, type ToneBox, toneMaker } from './tones';

type Entry = { name: string; bytes: number; sha256: string };

/** The number of words of the openings, and their pace. */
const OPENINGS = { istiadhah: { words: 5, everyMs: 720 }, basmala: { words: 4, everyMs: 900 } };

/**
 * Serves the voices of the Quran at /recitations/<voice>/<file>, with a manifest.json for each. Sends recordings from
 * the folder `recordings/<voice>`. For all others it makes tones in the rhythm of the words on the first request, and
 * keeps them in `built`.
 */
export function recitations(recordings: string, built: string): Service {
  const read: Read = (name) => JSON.parse(readFileSync(join(built, name), 'utf8'));
  const voices = new Map<string, Voice>();
  const voiceOf = (id: string) => {
    const pack = [...QURAN_PACKS, ...addedPacks()].find((each) => each.id === id);
    const voice = voices.get(id) ?? (pack && openVoice(pack, read, join(built, 'tones')));
    if (voice) voices.set(id, voice);
    return voice;
  };

  return async (request, { pathname }) => {
    const [, id, name] = /^\/recitations\/([\w-]+)\/([\w.-]+)$/.exec(pathname) ?? [];
    const voice = id && voiceOf(id);
    if (!voice) return null;
    if (name === 'manifest.json')
      return Response.json({ files: await manifest(voice, join(recordings, id)) });
    const recorded = await serveFile(join(recordings, id), name, request);
    if (recorded || !voice.names.includes(name)) return recorded;
    await voice.keep(name);
    return serveFile(voice.folder, name, request);
  };
}

type Voice = ReturnType<typeof openVoice>;
type Read = <Name extends keyof Built>(name: Name) => Built[Name];
type Built = { 'tones.json': ToneBox; [timings: `timings/${string}.json`]: TimingsFile };

function openVoice(pack: QuranPack, read: Read, tones: string) {
  const tables = read(`timings/${pack.id}.json`);
  const box = read('tones.json');
  const make = toneMaker(box);
  const timings = readTimings(tables);
  // Changed timings need new files.
  const stamp = createHash('sha256')
    .update(JSON.stringify([tables, box]))
    .digest('hex')
    .slice(0, 8);
  const folder = join(tones, `${pack.id}-${stamp}`);

  const files = new Map<string, () => Generator<Buffer>>();
  for (const [which, { words, everyMs }] of Object.entries(OPENINGS)) {
    const name = pack.preludes?.[which as keyof typeof OPENINGS];
    const said = Array.from({ length: words }, (_, at) => ({ ms: at * everyMs, pitch: at }));
    if (name) files.set(name, () => make(said, (words + 0.5) * everyMs));
  }
  for (let surah = 1; surah <= 114; surah += 1) {
    const cues = timings.cues(surah);
    const said = () => cues.flatMap((cue, at) => tonesOf(timings.words(surah, at + 1), cue, at));
    files.set(packFileName(pack, surah), () => make(said(), cues[cues.length - 1].endMs));
  }

  const pieces = (name: string) => files.get(name)?.() ?? [];
  return {
    names: [...files.keys()],
    folder,
    keep: async (name: string) => {
      if (await exists(join(folder, name))) return;
      await replace(join(folder, name), Buffer.concat([...pieces(name)]));
    },
    digests: remembered(async () => {
      const kept = join(folder, 'digests.json');
      if (await exists(kept)) return JSON.parse(await readFile(kept, 'utf8')) as Entry[];
      const entries: Entry[] = [];
      for (const name of files.keys()) {
        const hash = createHash('sha256');
        let bytes = 0;
        for (const piece of pieces(name)) {
          hash.update(piece);
          bytes += piece.length;
        }
        entries.push({ name, bytes, sha256: hash.digest('hex') });
        await setImmediate(); // lets the server answer other requests
      }
      await replace(kept, JSON.stringify(entries));
      return entries;
    }),
  };
}

/** The pace of a voice that reads a translation, which has no timings for words. */
const STEP_MS = 800;

function tonesOf(words: WordTimeline, { startMs, endMs }: AyahCue, ayah: number): Tone[] {
  if (words.length) return words.map(([ms, word]) => ({ ms, pitch: 2 * ayah + word }));
  const steps = Math.max(1, Math.floor((endMs - startMs) / STEP_MS));
  return Array.from({ length: steps }, (_, at) => ({ ms: startMs + at * STEP_MS, pitch: ayah + at }));
}

async function manifest(voice: Voice, recordings: string): Promise<Entry[]> {
  return Promise.all(
    (await voice.digests()).map(async (made) => (await recorded(recordings, made.name)) ?? made),
  );
}

const known = new Map<string, Entry>();

async function recorded(folder: string, name: string): Promise<Entry | null> {
  const place = join(folder, name);
  const found = await stat(place).catch(() => null);
  if (!found?.isFile()) return null;
  const state = `${place} ${found.size} ${found.mtimeMs}`;
  const before = known.get(state);
  if (before) return before;
  const hash = createHash('sha256');
  for await (const piece of createReadStream(place)) hash.update(piece);
  const entry = { name, bytes: found.size, sha256: hash.digest('hex') };
  known.set(state, entry);
  return entry;
}

const exists = (place: string) => stat(place).then(Boolean, () => false);

/** Writes a file in one step, so that no request gets half of it. */
async function replace(place: string, content: Buffer | string) {
  await mkdir(join(place, '..'), { recursive: true });
  const draft = `${place}.${randomUUID()}`;
  await writeFile(draft, content);
  await rename(draft, place);
}

function remembered<Value>(make: () => Promise<Value>) {
  let made: Promise<Value> | undefined;
  return () => {
    made ??= make();
    made.catch(() => (made = undefined));
    return made;
  };
}
