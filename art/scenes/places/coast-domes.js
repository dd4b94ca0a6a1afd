// White domes on a headland, with the open sea to the left.
import { fractal, ridges, smooth } from '../page/terrain.js';
import { day } from './hours.js';

// Far capes come down to the sea from the right, each reaching further than the one before it; the left stays open water.
function shape(u, v, noise) {
  const x = (u - 0.5) * 20000,
    z = v * 20000 + 1100,
    bend = fractal(noise, u * 9, v * 9, 4);
  const reach = 0.52 - 0.4 * smooth(1500, 12000, z) + 0.09 * Math.sin(z / 950) + 0.16 * bend,
    inland = x / z - reach;
  return -0.012 + smooth(-0.03, 0.24, inland) * (0.1 + 0.62 * ridges(noise, u * 5, v * 5, 6, 0.47));
}

const uniforms = {
  uLandPlace: [0, 1100, 20000, 1500],
  uLandLook: [300, 4000, 0.75, 9],
  uFrame: [0.35, 3],
  uEye: [0, 9, 0],
  uMosque: [19, 212, 14],
  uWater: [0.022, 1, 0.06, 1],
  uSea: [0.015, 0.16, 0.19],
  uLamps: 0,
  uFill: [0, 0, 0],
  uMist: [0, 10, 0.5, 120],
  uAir: [1, 1],
};

export const coastDomes = {
  seed: 37,
  shape,
  shader: 'coast.glsl',
  uniforms,
  hours: day({
    fajr: { sun: [-14, -6.5], drift: [181, 0, 4], grade: { tint: [0.74, 1, 1.22] } },
    // The sun rises behind the viewer: rose light on the domes, the Earth's blue shadow sinking behind them.
    sunrise: {
      sun: [152, 2.6],
      haze: 1,
      drift: [163, 0, 12],
      lowClouds: [0.34, 0.8, 1.8, 1.2],
      uniforms: { uAir: [0.8, 1] },
      grade: { exposure: 1.5, tint: [0.98, 0.9, 1.22], saturation: 1.15 },
    },
    asr: { sun: [-88, 12], drift: [151, 0, 25] },
    maghrib: {
      sun: [-9, -1.2],
      haze: 1.5,
      drift: [103, 0, 7],
      lowClouds: [0.3, 0.8, 1.8, 1],
      uniforms: { uAir: [1, 0.6] },
      grade: { exposure: 3 },
    },
  }),
};
