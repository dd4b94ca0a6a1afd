// Draws the ornamental band around a surah's name: a border of lines, a pointed cartouche for the name, and an
// eight-pointed star with a rosette at each end.
// biome-ignore lint/correctness/noUnresolvedImports: the linter takes its name for a file
import opentype from 'opentype.js';

/** Width of the band, as a multiple of the font size. */
export const FRAME_EM = 8.046875;

/** Draws the band for a font of `em` units, with its middle at the height `middle`. */
export function frame(em, middle) {
  const path = new opentype.Path();
  const half = (FRAME_EM * em) / 2;
  const unit = em / 100;
  /** Adds closed outlines, in hundredths of an em from the band's middle. A second one cuts a hole into the first. */
  const add = (...outlines) =>
    outlines.forEach((points, i) => {
      const placed = points.map(([x, y]) => [half + x * unit, middle + y * unit]);
      for (const [j, point] of (i % 2 ? placed.reverse() : placed).entries())
        path[j ? 'lineTo' : 'moveTo'](...point.map(Math.round));
      path.close();
    });

  add(box(398, 46), box(395.5, 43.5));
  add(box(392.5, 40.5), box(391.5, 39.5));
  add(cartouche(290, 36), cartouche(286.5, 33.5));
  add(cartouche(280, 30.5), cartouche(278.5, 29.5));
  for (const side of [-1, 1]) {
    const star = side * 343;
    add(stars(star, 34), stars(star, 30.5));
    add(...petals(star, 20));
    add(circle(star, 0, 4));
    for (const y of [-31, 31]) add(diamond(side * 297, y, 5), diamond(side * 383, y, 4));
  }
  return path;
}

const box = (x, y) => [
  [-x, -y],
  [x, -y],
  [x, y],
  [-x, y],
];

const diamond = (x, y, size) => [
  [x - size, y],
  [x, y - size],
  [x + size, y],
  [x, y + size],
];

const circle = (x, y, radius) => round(48, (angle) => polar(x, y, radius, angle));

/** The outline of a long bar with pointed ends. */
function cartouche(x, y) {
  const end = Array.from({ length: 25 }, (_, i) => {
    const t = i / 24;
    return [x - 46 * (1 - t), y * Math.cos((t * Math.PI) / 2) * (1 - 0.35 * t * t)];
  });
  const right = [...end.map(([px, py]) => [px, -py]), ...end.toReversed().slice(1)];
  return [...right, ...right.map(([px, py]) => [-px, -py])];
}

/** An eight-pointed star: two overlapping squares as one outline. */
const stars = (x, radius) => round(16, (angle, i) => polar(x, 0, i % 2 ? radius * 0.765 : radius, angle));

const petals = (x, length) =>
  Array.from({ length: 8 }, (_, i) => {
    const turn = (i * Math.PI) / 4;
    const leaf = (t) => 3.6 * Math.sin(Math.PI * t ** 0.8);
    const side = Array.from({ length: 13 }, (_, j) => [6 + (length - 6) * (j / 12), leaf(j / 12)]);
    return [...side, ...side.toReversed().map(([along, across]) => [along, -across])].map(
      ([along, across]) => [
        x + along * Math.cos(turn) - across * Math.sin(turn),
        along * Math.sin(turn) + across * Math.cos(turn),
      ],
    );
  });

const round = (count, point) => Array.from({ length: count }, (_, i) => point((i * 2 * Math.PI) / count, i));

const polar = (x, y, radius, angle) => [x + radius * Math.cos(angle), y + radius * Math.sin(angle)];
