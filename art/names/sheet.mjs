/** Lays finished Names side by side on the night of their world, to be looked at: node art/names/sheet.mjs sheet.png 1-20 84 */
// biome-ignore lint/correctness/noUnresolvedImports: installed by hand (art/README.md)
import sharp from 'sharp';

const [out, ...ranges] = process.argv.slice(2);
const SIDE = 375;
const ACROSS = 4;

const numbers = ranges.flatMap((range) => {
  const [first, last = first] = range.split('-').map(Number);
  return Array.from({ length: last - first + 1 }, (_, i) => first + i);
});
const pictures = await Promise.all(
  numbers.flatMap((number, i) =>
    ['glow', 'thuluth'].map(async (kind) => {
      const file = new URL(
        `../../src/assets/names/${kind}-${String(number).padStart(2, '0')}.webp`,
        import.meta.url,
      );
      const input = await sharp(file.pathname)
        .resize(SIDE, SIDE, { fit: 'contain', background: '#0000' })
        .png()
        .toBuffer();
      return { input, left: (i % ACROSS) * SIDE, top: Math.floor(i / ACROSS) * SIDE };
    }),
  ),
);
const height = Math.ceil(numbers.length / ACROSS) * SIDE;
await sharp({ create: { width: ACROSS * SIDE, height, channels: 3, background: '#071522' } })
  .composite(pictures)
  .toFile(out);
