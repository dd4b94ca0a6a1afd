// A mosque on a low island in a mountain lake.
import { fractal, ridges, smooth } from '../page/terrain.js';
import { day } from './hours.js';

// Mountains on both sides, a wide gap in the middle where the light comes through.
function shape(u, v, noise) {
  const wx = fractal(noise, u * 3 + 7, v * 3, 3) * 0.16,
    wy = fractal(noise, u * 3, v * 3 + 5, 3) * 0.16;
  const x = (u - 0.5) * 2,
    shore = 0.03 + 0.05 * wx + 0.11 * smooth(0.35, 0, Math.abs(x));
  const inland = smooth(shore, shore + 0.4, v),
    side = smooth(0.02, 0.42, Math.abs(x - 0.05 + wx));
  const base = smooth(shore - 0.012, shore + 0.02, v) * 0.03 - 0.012;
  const hills = 0.07 * inland * (1 + fractal(noise, u * 14, v * 14, 4));
  return (
    base +
    hills +
    inland * (0.22 + 0.78 * side) * ridges(noise, u * 3.3 + wx + 3, v * 3.3 + wy, 6, 0.47) * 0.95
  );
}

const uniforms = {
  uLandPlace: [0, 900, 24000, 2700],
  uLandLook: [900, 1450, 0.05, 15],
  uFrame: [0.34, 3],
  uEye: [0, 5, 0],
  uMosque: [24, 285, 22],
  uWater: [0.007, 1.6, 0.014, 0],
  uSea: [0.02, 0.07, 0.08],
  uLamps: 0,
  uFill: [0, 0, 0],
  uMist: [0, 10, 0.5, 120],
  uAir: [1, 1],
};

export const lakeMosque = {
  seed: 11,
  shape,
  erosion: { talus: 15 },
  shader: 'lake.glsl',
  uniforms,
  hours: day({
    fajr: { uniforms: { uMist: [0.15, 5, 0.8, 150], uLamps: 0.02 } },
    sunrise: {
      sun: [-9, 2.4],
      drift: [23, 0, 12],
      lowClouds: [0.3, 0.8, 1.8, 1.2],
      uniforms: { uMist: [2, 6, 0.8, 150] },
    },
    day: { drift: [31, 0, 5], uniforms: { uAir: [0.42, 1] } },
    dhuhr: { drift: [41, 0, 15], uniforms: { uAir: [0.36, 1] } },
    asr: { drift: [51, 0, 25] },
    maghrib: { drift: [3, 0, 7] },
  }),
};
