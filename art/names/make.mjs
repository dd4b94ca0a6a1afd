/**
 * Draws the pictures of the Names: all of them, or only the numbers given.
 *   node art/names/make.mjs          everything
 *   node art/names/make.mjs 7 84     these Names
 *   node art/names/make.mjs ground   nur and rays
 */
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { isMainThread, parentPort, Worker } from 'node:worker_threads';
// biome-ignore lint/correctness/noUnresolvedImports: installed by hand (art/README.md)
import sharp from 'sharp';
import { check } from './check.mjs';
import { compose } from './compose.mjs';
import { FINE, paint } from './gold.mjs';
import { nur, rays } from './ground.mjs';
import { box } from './letters.mjs';
import { COMPOSITIONS } from './names.mjs';

/** The longer side of the writing, and the share of it that stays free on every side, in pixels. */
const LONG = 900;
const PAD = 0.11 * LONG;
/** The writing may be this much wider or taller than composed, to fill a given box. */
const STRETCH = 1.12;

const PICTURES = '../../src/assets/names';
const SHAPES = '../../core/stage/name-shapes.json';
const here = (name) => fileURLToPath(new URL(name, import.meta.url));
const names = JSON.parse(readFileSync(here('../../core/stage/names.json'), 'utf8'));

/** Outlines in pixels of the picture, y downwards, and the picture's size. */
function laidOut({ number, arabic }) {
  const how = COMPOSITIONS[number] ?? {};
  const outlines = compose(arabic, how);
  check(arabic, how.lines ?? [arabic], outlines);
  const b = box(outlines);
  const [w, h] = [b.right - b.left, b.top - b.bottom];
  const scale = LONG / Math.max(w, h);
  const [boxWidth, boxHeight] = how.box ?? [Math.round(w * scale), Math.round(h * scale)];
  const fit = Math.min(boxWidth / w, boxHeight / h);
  const [sx, sy] = [Math.min(boxWidth / w, fit * STRETCH), Math.min(boxHeight / h, fit * STRETCH)];
  const [left, top] = [PAD + (boxWidth - w * sx) / 2, PAD + (boxHeight - h * sy) / 2];
  return {
    outlines: outlines.map((outline) =>
      outline.map(([x, y]) => [left + (x - b.left) * sx, top + (b.top - y) * sy]),
    ),
    width: boxWidth + 2 * PAD,
    height: boxHeight + 2 * PAD,
  };
}

async function draw(name) {
  const { outlines, width, height } = laidOut(name);
  const { gold, glow, mask } = paint(outlines, width, height, name.number);
  const save = (pixels, kind, times, options) => {
    const file = here(`${PICTURES}/${kind}-${String(name.number).padStart(2, '0')}.webp`);
    const picture = sharp(pixels, { raw: { width: width * times, height: height * times, channels: 4 } });
    return (times === 1 ? picture : picture.resize(width, height))
      .webp({ effort: 6, ...options })
      .toFile(file);
  };
  await save(gold, 'thuluth', FINE, { quality: 80, alphaQuality: 72 });
  await save(glow, 'glow', 1, { quality: 20 });
  await save(mask, 'mask', 1, { quality: 20, alphaQuality: 50 });
  return [width, height];
}

/** Takes Names off the queue until it is empty. */
const worker = (queue, shapes) =>
  new Promise((done, failed) => {
    const thread = new Worker(new URL(import.meta.url));
    const next = () => (queue.length > 0 ? thread.postMessage(queue.shift()) : thread.terminate().then(done));
    thread.on('message', ([number, shape]) => {
      shapes[number - 1] = shape;
      next();
    });
    thread.on('error', failed);
    next();
  });

async function main(wanted) {
  const all = wanted.length === 0;
  if (all || wanted.includes('ground')) {
    await (await nur()).toFile(here(`${PICTURES}/nur.webp`));
    await rays().toFile(here(`${PICTURES}/rays.webp`));
  }
  const shapes = existsSync(here(SHAPES)) ? JSON.parse(readFileSync(here(SHAPES), 'utf8')) : [];
  const queue = names.filter(({ number }) => all || wanted.includes(String(number)));
  await Promise.all(Array.from({ length: 4 }, () => worker(queue, shapes)));
  const rows = Array.from(shapes, (shape) => `  ${JSON.stringify(shape ?? null).replace(',', ', ')}`);
  writeFileSync(here(SHAPES), `[\n${rows.join(',\n')}\n]\n`);
}

if (isMainThread) await main(process.argv.slice(2));
else parentPort.on('message', async (name) => parentPort.postMessage([name.number, await draw(name)]));
