// Height maps: ridged noise shaped by a plan, then worn by seeded rain drops at three resolutions.
export function random(seed) {
  let a = seed >>> 0;
  return () => {
    a = (a + 0x6d2b79f5) | 0;
    let t = Math.imul(a ^ (a >>> 15), 1 | a);
    t = (t + Math.imul(t ^ (t >>> 7), 61 | t)) ^ t;
    return ((t ^ (t >>> 14)) >>> 0) / 4294967296;
  };
}

export function noise2(seed) {
  const next = random(seed);
  const angles = Float32Array.from({ length: 65536 }, () => next() * 2 * Math.PI);
  const grad = (i, j, x, y) => {
    const a = angles[((i & 255) << 8) | (j & 255)];
    return Math.cos(a) * x + Math.sin(a) * y;
  };
  const fade = (t) => t * t * t * (t * (t * 6 - 15) + 10);
  return (x, y) => {
    const i = Math.floor(x),
      j = Math.floor(y),
      u = x - i,
      v = y - j,
      a = fade(u),
      b = fade(v);
    const low = grad(i, j, u, v) * (1 - a) + grad(i + 1, j, u - 1, v) * a;
    const high = grad(i, j + 1, u, v - 1) * (1 - a) + grad(i + 1, j + 1, u - 1, v - 1) * a;
    return (low * (1 - b) + high * b) * 1.5;
  };
}

export function ridges(noise, x, y, octaves, gain = 0.5) {
  let sum = 0,
    amplitude = 0.5,
    weight = 1;
  for (let i = 0; i < octaves; i++) {
    const n = 1 - Math.abs(noise(x, y));
    const v = n * n * weight;
    sum += v * amplitude;
    weight = Math.min(1, Math.max(0, v * 1.6));
    [x, y] = [x * 1.62 + y * 1.18 + 5.1, -x * 1.18 + y * 1.62 + 2.7];
    amplitude *= gain;
  }
  return sum;
}
export function fractal(noise, x, y, octaves) {
  let sum = 0,
    amplitude = 0.5;
  for (let i = 0; i < octaves; i++) {
    sum += noise(x, y) * amplitude;
    [x, y] = [x * 1.62 + y * 1.18 + 9.2, -x * 1.18 + y * 1.62 + 4.4];
    amplitude *= 0.5;
  }
  return sum;
}

function grow(map, size) {
  const bigger = new Float32Array(size * size * 4),
    n = size * 2;
  const at = (x, y) => map[Math.min(size - 1, Math.max(0, y)) * size + Math.min(size - 1, Math.max(0, x))];
  for (let y = 0; y < n; y++)
    for (let x = 0; x < n; x++) {
      const fx = x / 2 - 0.25,
        fy = y / 2 - 0.25,
        i = Math.floor(fx),
        j = Math.floor(fy),
        u = fx - i,
        v = fy - j;
      bigger[y * n + x] =
        (at(i, j) * (1 - u) + at(i + 1, j) * u) * (1 - v) +
        (at(i, j + 1) * (1 - u) + at(i + 1, j + 1) * u) * v;
    }
  return bigger;
}

function rain(map, size, drops, next, strength) {
  const radius = 2,
    brush = [];
  for (let y = -radius; y <= radius; y++)
    for (let x = -radius; x <= radius; x++) {
      const w = Math.max(0, radius + 0.5 - Math.hypot(x, y));
      if (w > 0) brush.push([y * size + x, w]);
    }
  const total = brush.reduce((s, [, w]) => s + w, 0);
  for (const b of brush) b[1] /= total;
  for (let k = 0; k < drops; k++) {
    let x = 3 + next() * (size - 7),
      y = 3 + next() * (size - 7),
      dx = 0,
      dy = 0,
      speed = 1,
      water = 1,
      load = 0;
    for (let life = 0; life < 48; life++) {
      const i = x | 0,
        j = y | 0,
        u = x - i,
        v = y - j,
        at = j * size + i;
      const a = map[at],
        b = map[at + 1],
        c = map[at + size],
        d = map[at + size + 1];
      const gx = (b - a) * (1 - v) + (d - c) * v,
        gy = (c - a) * (1 - u) + (d - b) * u;
      const height = a * (1 - u) * (1 - v) + b * u * (1 - v) + c * (1 - u) * v + d * u * v;
      dx = dx * 0.08 - gx * 0.92;
      dy = dy * 0.08 - gy * 0.92;
      const length = Math.hypot(dx, dy);
      if (length < 1e-9) break;
      dx /= length;
      dy /= length;
      x += dx;
      y += dy;
      if (x < 3 || y < 3 || x > size - 4 || y > size - 4) break;
      const m = x | 0,
        n = y | 0,
        p = x - m,
        q = y - n,
        to = n * size + m;
      const after =
        map[to] * (1 - p) * (1 - q) +
        map[to + 1] * p * (1 - q) +
        map[to + size] * (1 - p) * q +
        map[to + size + 1] * p * q;
      const drop = after - height,
        capacity = Math.max(-drop * speed * water * 5, (0.0004 / size) * 512);
      if (load > capacity || drop > 0) {
        const give = drop > 0 ? Math.min(drop, load) : (load - capacity) * 0.25;
        load -= give;
        map[at] += give * (1 - u) * (1 - v);
        map[at + 1] += give * u * (1 - v);
        map[at + size] += give * (1 - u) * v;
        map[at + size + 1] += give * u * v;
      } else {
        const take = Math.min((capacity - load) * 0.32 * strength, -drop);
        for (const [o, w] of brush) map[at + o] -= take * w;
        load += take;
      }
      speed = Math.sqrt(Math.max(0.01, speed * speed - drop * size * 0.02));
      water *= 0.98;
    }
  }
}

// Slopes steeper than the talus slide down, so that no needles stay.
function settle(map, size, talus, rounds) {
  const limit = talus / size;
  for (let r = 0; r < rounds; r++)
    for (let y = 1; y < size - 1; y++)
      for (let x = 1; x < size - 1; x++) {
        const i = y * size + x,
          h = map[i];
        let low = i,
          least = h;
        for (const j of [i - 1, i + 1, i - size, i + size])
          if (map[j] < least) {
            least = map[j];
            low = j;
          }
        const extra = h - least - limit;
        if (extra > 0) {
          map[i] -= extra * 0.4;
          map[low] += extra * 0.4;
        }
      }
}

export const smooth = (a, b, x) => {
  const t = Math.min(1, Math.max(0, (x - a) / (b - a)));
  return t * t * (3 - 2 * t);
};

// shape(u, v, noise) gives the first height of each point, u and v from 0 to 1; detail adds roughness as the map grows.
export function erode(seed, shape, { detail = 0.03, strength = 1, drops = 1, talus = 9 } = {}) {
  let size = 256,
    map = new Float32Array(size * size);
  const next = random(seed + 1),
    first = noise2(seed),
    noise = noise2(seed + 2);
  for (let y = 0; y < size; y++)
    for (let x = 0; x < size; x++) map[y * size + x] = shape((x + 0.5) / size, (y + 0.5) / size, first);
  for (const step of [0, 1, 2]) {
    settle(map, size, talus, 12);
    rain(map, size, Math.round(drops * [70000, 300000, 1100000][step]), next, strength);
    if (step === 2) break;
    settle(map, size, talus, 4);
    map = grow(map, size);
    size *= 2;
    for (let y = 0; y < size; y++)
      for (let x = 0; x < size; x++) {
        const h = map[y * size + x];
        const rough =
          Math.abs(noise(x / 13, y / 13)) +
          0.5 * Math.abs(noise(x / 6 + 9, y / 6)) +
          0.25 * noise(x / 2.7, y / 2.7);
        map[y * size + x] = h - (((rough - 0.35) * detail) / (step + 1)) * Math.min(1.5, Math.max(0, h * 4));
      }
  }
  return { size, data: map };
}
