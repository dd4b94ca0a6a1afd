// Every file of the pack: its name, its size, and how it is drawn.
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { DIAL, FRAME, flight, over } from './cameras.mjs';
import { clip } from './clip.mjs';
import { greyPng } from './png.mjs';
import { REGIONS, regionsDocument } from './regions.mjs';

const SET = 'falak/v1/m1/phone';
const PICTURE = { width: FRAME.w, height: FRAME.h };
const CLIP = { width: 864, height: 1920 }; // not every phone decodes more
const MOON = { width: 160, height: 160 };

/** How the globe looks from the dial, from a hold, and on the way; globe.glsl says what each means. */
const FAR = { air: 1.7, veil: 0.5, ring: 1, shade: 0, detail: 0 };
const NEAR = { air: 1, veil: 0.4, ring: 0, shade: 1, detail: 1 };
const between = (t) => ({
  ...Object.fromEntries(Object.keys(FAR).map((key) => [key, FAR[key] + (NEAR[key] - FAR[key]) * t])),
  ring: Math.max(0, 1 - 3 * t),
  shade: t * t,
});

const boxes = JSON.parse(readFileSync(new URL('../../core/stage/falak/moons.json', import.meta.url)));
const three = (number) => String(number).padStart(3, '0');

const earth = Array.from({ length: 72 }, (_, i) => ({
  name: `earth-${three(i * 5)}`,
  ...PICTURE,
  async draw(page, { out, samples, proof }) {
    await page.evaluate((how) => window.globe(how), { camera: DIAL, turn: i * 5, look: FAR, samples });
    const file = `${SET}/earth/d-18/g${three(i * 5)}`;
    if (proof) await marked(page, join(out, file), 'dial', i * 5, { lat: 51.5, lng: -0.1 }, boxes);
    else await jpeg(page, join(out, file), 0.84);
  },
}));

const moon = boxes.map((_, i) => ({
  name: `moon-${three(i)}`,
  ...MOON,
  async draw(page, { out }) {
    const grey = Buffer.from(await page.evaluate((elongation) => window.moon(elongation), i * 2), 'base64');
    save(join(out, SET, `moon180/m${three(i)}.png`), greyPng(grey, MOON.width));
  },
}));

const dives = REGIONS.flatMap((region) =>
  Object.entries(region.holds).map(([prayer, hold]) => ({
    region,
    hold,
    prayer,
    turn: hold.angle - region.lng,
    file: `${SET}/${region.dive}/${prayer}`,
  })),
);

const holds = dives.map(({ region, hold, prayer, turn, file }) => ({
  name: `hold-${prayer}`,
  ...PICTURE,
  async draw(page, { out, samples, proof }) {
    const camera = over(region, hold);
    await page.evaluate((how) => window.globe(how), { camera, turn, look: NEAR, samples, region });
    if (proof) await marked(page, join(out, file), 'hold', turn, region, camera);
    else await jpeg(page, join(out, file), 0.86);
  },
}));

const clips = dives.map(({ region, hold, prayer, turn, file }) => ({
  name: `clip-${prayer}`,
  ...CLIP,
  async draw(page, { out, samples }) {
    const frame = async (t) => {
      const how = { camera: flight(region, hold, t), turn, look: between(t), region };
      await page.evaluate((each) => window.globe(each), { ...how, samples: Math.min(samples, 6) });
      return Buffer.from(await page.evaluate(() => window.picture('image/png')), 'base64');
    };
    mkdirSync(dirname(join(out, file)), { recursive: true });
    await clip(join(out, `${file}.mp4`), frame);
  },
}));

const regions = {
  name: 'regions',
  ...MOON,
  draw: (_, { out }) => save(join(out, 'falak/v1/regions.json'), readable(regionsDocument())),
};

export const pictures = [...earth, ...moon, ...holds, ...clips, regions];

/** JSON with short numbers, a list of them on one line. */
function readable(document) {
  const short = (_, value) => (typeof value === 'number' ? Number(value.toFixed(7)) : value);
  const text = JSON.stringify(document, short, 2);
  return `${text.replace(/\[[^[\]{}]+\]/g, (list) => `[${list.slice(1, -1).trim().replace(/\s+/g, ' ')}]`)}\n`;
}

async function jpeg(page, file, quality) {
  const picture = await page.evaluate((each) => window.picture('image/jpeg', each), quality);
  save(`${file}.jpg`, Buffer.from(picture, 'base64'));
}

async function marked(page, file, ...how) {
  const picture = await page.evaluate((each) => window.marked(...each), how);
  save(`${file}-proof.jpg`, Buffer.from(picture, 'base64'));
}

function save(file, bytes) {
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, bytes);
}
