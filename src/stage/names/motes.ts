// Motes of light around a Name. They look scattered by chance, but are the same each time and on each phone.

/** Numbers between 0 and 1, evenly scattered. */
function pseudoRandom(index: number, channel: number) {
  const scattered = Math.sin(12.9898 * index + 78.233 * channel) * 43_758.5453;
  return scattered - Math.floor(scattered);
}

const between = (from: number, to: number, part: number) => from + (to - from) * part;

/** The place is a share of the field; the rest is in px and ms. */
export type Mote = {
  x: number;
  y: number;
  size: number;
  dx: number;
  dy: number;
  delay: number;
  duration: number;
  opacity: number;
};

export const DRIFTING: readonly Mote[] = Array.from({ length: 12 }, (_, i) => ({
  x: between(0.04, 0.96, pseudoRandom(i, 1)),
  y: between(0.25, 0.95, pseudoRandom(i, 2)),
  size: between(3, 7, pseudoRandom(i, 3)),
  duration: between(7000, 13_000, pseudoRandom(i, 4)),
  delay: between(0, 8000, pseudoRandom(i, 5)),
  opacity: between(0.45, 0.95, pseudoRandom(i, 6)),
  dx: between(-18, 18, pseudoRandom(i, 7)),
  dy: between(-90, -40, pseudoRandom(i, 8)),
}));

/** The motes that fly out in a flattened ring when the Name is written again. */
export const BURST: readonly Mote[] = Array.from({ length: 14 }, (_, i) => {
  const angle = 2 * Math.PI * pseudoRandom(i, 11);
  const reach = between(50, 120, pseudoRandom(i, 12));
  return {
    x: between(0.2, 0.8, pseudoRandom(i, 13)),
    y: between(0.35, 0.7, pseudoRandom(i, 14)),
    size: between(3, 6, pseudoRandom(i, 15)),
    delay: between(100, 1600, pseudoRandom(i, 16)),
    duration: 1900,
    opacity: 1,
    dx: reach * Math.cos(angle),
    dy: 0.6 * reach * Math.sin(angle) - 30,
  };
});
