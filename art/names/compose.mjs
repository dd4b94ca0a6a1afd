/** Composes a Name as a calligrapher would: tall shafts, blocks set into one another, every mark in free room by its letter. */
import { distance, field, fill, mix, smooth } from './ink.mjs';
import { area, box, KASRA, SHADDA, SUKUN, shift, write } from './letters.mjs';

/** A Name as outlines, y upwards: one line, or several with the first on top. See `line` for `how`. */
export function compose(text, how = {}) {
  return (how.lines ?? [text])
    .map((words) => line(words, how))
    .reduce((above, below) => {
      const [a, b] = [box(above), box(below)];
      const under = shift(below, (a.left + a.right - b.left - b.right) / 2, a.bottom - b.top - 400);
      const rise = room(turned(above), turned(under), () => 75);
      return above.concat(shift(under, 0, rise));
    });
}

/**
 * One line of writing. What isn't said follows from the line itself.
 * `tall`: growth of the shafts; `lift`: how high each block stands; `tail`: how far ra and waw reach out;
 * `gap`, `shaft`: room between strokes, and between shafts. A list holds one value for each block, from the right.
 */
function line(text, { tall, lift = [0, 0, 90, 180, 200], tail = 1.35, gap = 55, shaft = 95 }) {
  const blocks = write(text);
  const growth = tall ?? balanced(blocks);
  const letters = [];
  blocks.forEach((block, i) => {
    const drawn = grow(sweep(block, at(tail, i) ?? 1), growth);
    const ink = shift(drawn.flatMap(inkOf), 0, at(lift, i) ?? 0);
    const between = (height) => (height > 520 ? (at(shaft, i) ?? 95) : (at(gap, i) ?? 55));
    const dx = i === 0 ? 0 : room(letters.flatMap(inkOf), ink, between) - (block.opens ? 100 : 0);
    const place = (outlines) => shift(outlines, dx, at(lift, i) ?? 0);
    for (const letter of drawn)
      letters.push({
        strokes: place(letter.strokes),
        dots: place(letter.dots),
        marks: letter.marks.map((m) => ({ ...m, x: m.x + dx })),
      });
  });
  return [...letters.flatMap(inkOf), ...settle(letters)];
}

const at = (option, i) => (Array.isArray(option) ? option[i] : option);
const inkOf = ({ strokes, dots }) => [...strokes, ...dots];
const turned = (outlines) => outlines.map((outline) => outline.map(([x, y]) => [y, x]));

// Letters

/** Shafts stand taller over a wide line, so that all Names come near the same proportions. */
function balanced(blocks) {
  const { left, right } = box(blocks.flatMap((block) => block.letters.flatMap(inkOf)));
  return Math.min(460, Math.max(150, (right - left - 750) * 0.3));
}

/** Draws the tail of a last ra or waw further out, under what follows. */
function sweep({ text, letters }, reach) {
  if (!/[رزوؤ]$/.test(text)) return { text, letters };
  const last = letters.at(-1);
  const { left, right } = box(last.strokes);
  const pivot = mix(left, right, 0.62);
  const drawn = ([x, y]) =>
    x >= pivot || y > 130 ? [x, y] : [x - (pivot - x) * (reach - 1) * smooth(0, 160, pivot - x), y];
  return {
    text,
    letters: [
      ...letters.slice(0, -1),
      { ...last, strokes: last.strokes.map((outline) => outline.map(drawn)) },
    ],
  };
}

/** Lets the shafts of a block grow; what lies on the line stays as it is. Slanting strokes grow less, or they would swell. */
function grow({ text, letters }, tall) {
  return letters.map((letter, i) => {
    const crossed = /ل[اأإآ]/.test(text.slice(i, i + 2)) || /ل[اأإآ]/.test(text.slice(i - 1, i + 1));
    const shaft = (y) => y + (tall + (text === 'ا' ? 62 : 0)) * smooth(400, 740, y);
    const slant = (y) => y + (tall * 0.45 * Math.max(0, y - 150)) / 600;
    const drawn = (raise) => letter.strokes.map((outline) => outline.map(([x, y]) => [x, raise(y)]));
    const raise = !crossed && thorns(drawn(shaft)).length > 0 ? shaft : slant;
    const strokes = drawn(raise);
    return {
      ...letter,
      strokes: [...strokes, ...thorns(strokes)],
      dots: shift(letter.dots, 0, letter.dots.length > 0 ? follow(letter.dots, letter.strokes, raise) : 0),
    };
  });
}

/** How far the dots of a letter, which always move as one, go with the stroke under them; over a high head they come closer. */
function follow(dots, strokes, raise) {
  const { left, right, bottom } = box(dots);
  const under = Math.max(
    ...strokes
      .flat()
      .filter(([x, y]) => x > left && x < right && y < bottom + 40)
      .map(([, y]) => y),
  );
  if (!Number.isFinite(under)) return 0;
  return raise(under) - under - (under > 150 ? Math.max(0, bottom - under - 55) : 0);
}

/** The thorns that the pen leaves where it enters a tall shaft: the sign of thuluth. */
function thorns(strokes) {
  const tips = strokes.flatMap((outline) => {
    const [x, y] = outline.reduce((a, b) => (b[1] > a[1] ? b : a));
    const [head, neck, waist] = [45, 150, 330].map((depth) => shaftAt(outline, x, y - depth));
    const upright =
      y > 640 &&
      head &&
      neck &&
      waist &&
      waist[1] - waist[0] < 130 &&
      Math.abs((waist[0] + waist[1]) / 2 - x) < 75;
    return upright ? [{ outline, x, y, edge: Math.max(head[1], neck[1]) }] : [];
  });
  return tips
    .filter((tip) => !tips.some((other) => other.y > tip.y && Math.abs(other.x - tip.x) < 160))
    .map(({ outline, x, y, edge }) => {
      const thorn = [
        [x - 3, y - 3],
        [x + 14, y - 3],
        [mix(x + 18, edge + 62, 0.45), y - 22],
        [mix(x + 18, edge + 62, 0.8), y - 66],
        [edge + 60, y - 112],
        [edge + 66, y - 158],
        [edge + 48, y - 134],
        [edge + 26, y - 116],
        [edge + 4, y - 112],
        [edge - 14, y - 128],
        [edge - 30, y - 170],
        [x - 4, y - 120],
      ];
      return Math.sign(area(thorn)) === Math.sign(area(outline)) ? thorn : thorn.reverse();
    });
}

/** The left and right edge of a shaft at a height, near x; nothing where there is no single stroke. */
function shaftAt(outline, x, height) {
  const edges = outline
    .flatMap(([u, v], i) => {
      const [p, q] = outline[(i + 1) % outline.length];
      return v < height !== q < height ? [u + ((p - u) * (height - v)) / (q - v)] : [];
    })
    .filter((u) => Math.abs(u - x) < 150);
  return edges.length === 2 ? edges.sort((a, b) => a - b) : null;
}

// Spacing

const ROW = 10;

/** How far `next` can move to the right until it stands `between(height)` from what is written. */
function room(written, next, between) {
  const left = profile(written, -1);
  let free = Infinity;
  for (const [row, x] of profile(next, 1)) {
    const gap = between(row * ROW);
    const reach = Math.round(Math.min(gap, 60) / ROW);
    for (let r = row - reach; r <= row + reach; r++)
      if (left.has(r)) free = Math.min(free, left.get(r) - x - gap);
  }
  return free;
}

/** The outermost x of outlines in each row, on the right (1) or the left (-1). */
function profile(outlines, side) {
  const rows = new Map();
  for (const [x, y] of outlines.flatMap(dense)) {
    const row = Math.round(y / ROW);
    if (!rows.has(row) || side * x > side * rows.get(row)) rows.set(row, x);
  }
  return rows;
}

/** Points along an outline, close to one another. */
const dense = (outline) =>
  outline.flatMap(([x, y], i) => {
    const [u, v] = outline[(i + 1) % outline.length];
    const steps = Math.max(1, Math.ceil(Math.hypot(u - x, v - y) / ROW));
    return Array.from({ length: steps }, (_, s) => [mix(x, u, s / steps), mix(y, v, s / steps)]);
  });

// Marks

/** Marks are written a little larger than in running text. */
const PEN = 1.12;
const CELL = 8;

/** Finds a place for every mark, twice over, so that early ones can make way for late ones. */
function settle(letters) {
  const written = letters.flatMap(inkOf);
  const whole = box(written);
  const [left, bottom] = [whole.left - 500, whole.bottom - 700];
  const [width, height] = [whole.right + 500 - left, whole.top + 900 - bottom].map((n) =>
    Math.ceil(n / CELL),
  );
  const marks = letters.flatMap(groups).map((mark) => ({ ...mark, here: [] }));
  for (let round = 0; round < 2; round++) {
    for (const mark of marks) {
      const others = [...written, ...marks.filter((m) => m !== mark).flatMap((m) => m.here)];
      const near = distance(
        fill(field(width, height), others, { scale: 1 / CELL, x: left, y: bottom, lines: 2 }),
        (v) => v > 0.3,
      );
      mark.here = place(
        mark,
        whole,
        (x, y) =>
          (near.data[Math.floor((y - bottom) / CELL) * width + Math.floor((x - left) / CELL)] ?? 99) * CELL,
      );
    }
  }
  return marks.flatMap((mark) => mark.here);
}

/** The marks of a letter that move as one: those above it, where a vowel stands on its doubling sign, and the kasra below. */
function groups({ strokes, dots, marks }) {
  return [false, true].flatMap((below) => {
    const members = marks
      .filter(({ mark }) => (mark === KASRA) === below)
      .sort((a, b) => (b.mark === SHADDA) - (a.mark === SHADDA));
    if (members.length === 0) return [];
    const outlines = [];
    for (const { outlines: unsized } of members) {
      const sized = unsized.map((outline) => outline.map(([x, y]) => [x * PEN, y * PEN]));
      const first = outlines.length === 0;
      outlines.push(...(first ? sized : shift(sized, 6, box(outlines).top - 16 - box(sized).bottom)));
    }
    const [{ mark, x }] = members;
    return [{ below, high: mark === SUKUN, outlines, x, ink: [...strokes, ...dots].flatMap(dense) }];
  });
}

/** The nearest place over its letter (or under it) where a mark stands free; where it is narrow, a smaller mark. */
function place({ below, high, outlines, x, ink }, whole, free) {
  const side = below ? -1 : 1;
  let edge = -Infinity;
  // A sukun in the opening of a letter would read as a letter, so it stands over the whole of it.
  for (let near = high ? Infinity : 60; edge === -Infinity; near *= 2)
    for (const [u, v] of ink) if (Math.abs(u - x) < near) edge = Math.max(edge, side * v);
  let best = { cost: Infinity };
  for (const size of [1, 0.9, 0.8, 0.72]) {
    const sized = outlines.map((outline) => outline.map(([u, v]) => [u * size, v * size]));
    const rim = sized.flatMap(dense);
    const b = box(sized);
    const small = (1 - size) * 500;
    for (let rise = 30; rise < 1500 && rise + small < best.cost; rise += 8) {
      const dy = side * (edge + rise) - (below ? b.top : b.bottom);
      const out = Math.max(0, b.top + dy - whole.top) + Math.max(0, whole.bottom - b.bottom - dy);
      for (let dx = -180; dx <= 180; dx += 12) {
        let clear = Infinity;
        for (const [u, v] of rim) {
          clear = Math.min(clear, free(u + x + dx, v + dy));
          if (clear < 26) break;
        }
        if (clear < 26) continue;
        const aside = Math.abs(dx) * 1.3 + Math.max(0, whole.left - b.left - x - dx) * 2;
        const cost = rise + small + aside + out * 0.5 + Math.max(0, 50 - clear) * 3;
        if (cost < best.cost) best = { cost, dx, dy, sized };
      }
    }
  }
  if (!best.sized) throw new Error('no room for a mark');
  return shift(best.sized, x + best.dx, best.dy);
}
