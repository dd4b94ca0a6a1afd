// Every file of the pack: its name, its size, and how it is drawn.
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { flight, over, SETS } from './cameras.mjs';
import { clip } from './clip.mjs';
import { greyPng } from './png.mjs';
import { holdsOf, REGIONS, regionsDocument } from './regions.mjs';

const FOLDER = 'falak/v1/m1';
/** The pixels of each set's pictures and clips, and how finely its Earths are kept. Not every phone decodes larger clips. */
const SIZES = {
  phone: { picture: { width: 1080, height: 2400 }, quality: 0.84, clip: { width: 864, height: 1920 } },
  tablet: { picture: { width: 2048, height: 1280 }, quality: 0.78, clip: { width: 1120, height: 700 } },
};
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

/** Everything that a set's cameras see. */
const taken = Object.entries(SIZES).flatMap(([set, { picture, quality, clip }]) => [
  ...earths(set, picture, quality),
  ...dives(set, picture, clip),
]);

function earths(set, size, quality) {
  return Array.from({ length: 72 }, (_, i) => ({
    name: `${set}-earth-${three(i * 5)}`,
    ...size,
    async draw(page, { out, samples, proof }) {
      const how = { set, camera: SETS[set].dial, turn: i * 5, look: FAR, samples };
      await page.evaluate((each) => window.globe(each), how);
      const file = join(out, FOLDER, set, `earth/d-18/g${three(i * 5)}`);
      if (proof) await marked(page, file, 'dial', set, i * 5, { lat: 51.5, lng: -0.1 }, boxes);
      else await jpeg(page, file, quality);
    },
  }));
}

function dives(set, size, clipSize) {
  const all = REGIONS.flatMap((region) =>
    holdsOf(region, set).map(([prayer, hold]) => ({ region, prayer, hold })),
  );
  return all.flatMap(({ region, prayer, hold }) => {
    const turn = hold.angle - region.lng;
    const file = join(FOLDER, set, region.dive, prayer);
    return [
      {
        name: `${set}-hold-${prayer}`,
        ...size,
        async draw(page, { out, samples, proof }) {
          const camera = over(SETS[set], region, hold);
          await page.evaluate((how) => window.globe(how), { set, camera, turn, look: NEAR, samples, region });
          if (proof) await marked(page, join(out, file), 'hold', set, turn, region, camera);
          else await jpeg(page, join(out, file), 0.86);
        },
      },
      {
        name: `${set}-clip-${prayer}`,
        ...clipSize,
        async draw(page, { out, samples }) {
          const frame = async (t) => {
            const how = { set, camera: flight(SETS[set], region, hold, t), turn, look: between(t), region };
            await page.evaluate((each) => window.globe(each), { ...how, samples: Math.min(samples, 6) });
            return Buffer.from(await page.evaluate(() => window.picture('image/png')), 'base64');
          };
          mkdirSync(dirname(join(out, file)), { recursive: true });
          await clip(join(out, `${file}.mp4`), frame);
        },
      },
    ];
  });
}

/** The same for all sets. */
const moon = boxes.map((_, i) => ({
  name: `moon-${three(i)}`,
  ...MOON,
  async draw(page, { out }) {
    const grey = Buffer.from(await page.evaluate((elongation) => window.moon(elongation), i * 2), 'base64');
    const png = greyPng(grey, MOON.width);
    for (const set of Object.keys(SETS)) save(join(out, FOLDER, set, `moon180/m${three(i)}.png`), png);
  },
}));

const regions = {
  name: 'regions',
  ...MOON,
  draw: (_, { out }) => save(join(out, 'falak/v1/regions.json'), readable(regionsDocument())),
};

export const pictures = [...taken, ...moon, regions];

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
