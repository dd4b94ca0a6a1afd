// Wooded ridges standing out of a sea of mist.
import { fractal, ridges, smooth } from '../page/terrain.js';
import { day } from './hours.js';

// A winding valley runs away from the eye between ridges that grow higher with distance.
function shape(u, v, noise) {
  const bend = 0.05 * Math.sin(v * 8 + 1) + 0.04 * fractal(noise, v * 5, 1, 3),
    x = (u - 0.51 - bend) * 2;
  const wx = fractal(noise, u * 3 + 7, v * 3, 3) * 0.14,
    wy = fractal(noise, u * 3, v * 3 + 5, 3) * 0.14;
  // Spurs reach into the valley from the left and the right by turns.
  const spur = 0.5 + 0.5 * Math.sin(v * 40 + (x > 0 ? 0.6 : Math.PI) + 4 * wx),
    away = Math.abs(x);
  const wall = smooth(0.005, 0.07 + 0.2 * (1 - spur), away),
    high = 0.34 + 0.42 * smooth(0.1, 0.9, v) + 0.22 * smooth(0.15, 1, away);
  return (
    0.004 + wall * high * (0.2 + 0.42 * spur + 0.78 * ridges(noise, u * 4.8 + wx, v * 4.8 + wy + 2, 6, 0.46))
  );
}

const uniforms = {
  uLandPlace: [0, -2500, 20000, 1700],
  uLandLook: [1500, 2600, 0, 16],
  uFrame: [0.56, 2.6],
  uEye: [0, 740, 0],
  uNear: 740,
  uFog: [1.5, 335, 36, 1.6],
  uFill: [0, 0, 0],
  uMist: [0, 10, 0.5, 120],
  uAir: [0.9, 1],
};

export const mistyValley = {
  seed: 53,
  shape,
  erosion: { talus: 14 },
  shader: 'valley.glsl',
  uniforms,
  hours: day({
    fajr: { sun: [4, -6], uniforms: { uFill: [0.008, 0.012, 0.022] }, grade: { exposure: 22 } },
    sunrise: { sun: [6, 4.5], haze: 1.2, drift: [203, 0, 9], grade: { exposure: 0.8 } },
    day: { sun: [-70, 24], uniforms: { uAir: [0.5, 1] } },
    dhuhr: { sun: [-100, 58], uniforms: { uAir: [0.45, 1], uFog: [0.9, 310, 32, 1.4] } },
    asr: {
      sun: [-72, 14],
      drift: [223, 0, 9],
      uniforms: { uAir: [0.5, 1], uFog: [1.1, 315, 32, 1.5] },
      grade: { exposure: 0.85 },
    },
    maghrib: {
      sun: [3, -1.2],
      uniforms: { uFog: [1.5, 335, 36, 0.24] },
      grade: { exposure: 3.6, tint: [0.92, 1, 1.16], saturation: 1.12 },
    },
    isha: { uniforms: { uFill: [0.0038, 0.0058, 0.0092] } },
    qiyam: {
      moon: [-62, 42],
      moonLight: [0.034, 0.036, 0.04],
      milkyWay: [0.45, 0.25, 66, 0.8],
      grade: { exposure: 66, contrast: 1.4 },
    },
  }),
};
