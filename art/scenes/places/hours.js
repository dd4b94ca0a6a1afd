// The eight hours of a day as light: sun and moon, air, clouds, stars and film. A place may change any of it.
// Directions are [azimuth from the view axis, height] in degrees; colours and strengths are linear.
const BASE = {
  sun: [20, 30],
  sunLight: [20, 20, 20], // where the sun stands, its light before the air
  moon: [0, -30],
  moonLight: [0, 0, 0],
  haze: 1.2,
  airglow: [0, 0, 0], // aerosol in the air (1 = clear), faint light of the night sky itself
  stars: 0,
  milkyWay: [0, 0, 0, 0], // strength of the stars; the Milky Way's place, angle and strength
  lowClouds: [0, 1, 1.6, 1.6], // heaped clouds: cover, density, base and thickness in km
  highClouds: [0.35, 0.5, 0.5, 8], // thin clouds: cover, density, streaks, height in km
  drift: [0, 0, 0],
  clear: [9, 0],
  cloudGlow: 1, // another drift is another sky; clear: km without low clouds, and how much more in the middle
  uniforms: {}, // values of the place's shader (mist, lamps, air, water …)
  grade: {}, // exposure and film look, see page/finish.js
};

const HOURS = {
  fajr: {
    sun: [-8, -7],
    sunLight: [60, 60, 60],
    haze: 1,
    highClouds: [0.35, 0.7, 0.6, 8],
    stars: 0.01,
    uniforms: { uAir: [1, 0.2], uFill: [0.004, 0.006, 0.01] },
    grade: { exposure: 26, tint: [0.86, 0.96, 1.2] },
  },
  sunrise: {
    sun: [-6, 2.2],
    haze: 1.4,
    highClouds: [0.4, 0.7, 0.7, 8],
    uniforms: { uAir: [1, 0.8] },
    grade: { exposure: 1 },
  },
  day: {
    sun: [-118, 27],
    haze: 0.9,
    highClouds: [0.3, 0.45, 0.5, 8],
    lowClouds: [0.4, 1, 1.4, 1.4],
    clear: [9, 1.5],
    cloudGlow: 0.9,
    uniforms: { uAir: [0.7, 1] },
    grade: { exposure: 0.64, saturation: 1.4, vignette: 0.14 },
  },
  dhuhr: {
    sun: [-120, 60],
    haze: 0.8,
    highClouds: [0.15, 0.35, 0.5, 8],
    lowClouds: [0.46, 1, 1.4, 1.9],
    clear: [9, 1.7],
    cloudGlow: 0.85,
    uniforms: { uAir: [0.55, 1] },
    grade: { exposure: 0.47, contrast: 1.4, saturation: 1.4, vignette: 0.14 },
  },
  asr: {
    sun: [84, 11],
    haze: 1.5,
    highClouds: [0.35, 0.5, 0.5, 8],
    lowClouds: [0.44, 1, 1.4, 1.6],
    clear: [8, 1.6],
    cloudGlow: 0.95,
    grade: { exposure: 0.92, tint: [1.06, 1, 0.92], saturation: 1.35, vignette: 0.16 },
  },
  maghrib: {
    sun: [-4, -0.7],
    haze: 1.3,
    highClouds: [0.5, 1, 0.5, 7.5],
    lowClouds: [0.36, 0.8, 2.6, 1.2],
    uniforms: { uLamps: 0.05, uAir: [1, 0.35] },
    grade: { exposure: 3 },
  },
  isha: {
    sun: [12, -17], // the red of the evening has gone
    airglow: [0.00025, 0.00045, 0.00105],
    moon: [-12, 10],
    moonLight: [0.001, 0.001, 0.0011],
    haze: 1,
    highClouds: [0.3, 0.5, 0.5, 8],
    stars: 0.01,
    uniforms: { uLamps: 0.04, uAir: [1, 0.2], uFill: [0.0015, 0.0026, 0.0048] },
    grade: { exposure: 46, tint: [0.82, 0.96, 1.25] },
  },
  qiyam: {
    sun: [14, -40],
    moon: [-70, 38],
    moonLight: [0.016, 0.017, 0.019],
    haze: 0.8,
    highClouds: [0.12, 0.35, 0.5, 8],
    stars: 0.02,
    milkyWay: [0.35, 0.1, 58, 0.75],
    uniforms: { uLamps: 0.03 },
    grade: { exposure: 60 },
  },
};

export function day(changes) {
  return Object.fromEntries(
    Object.entries(HOURS).map(([key, hour], i) => {
      const own = changes[key] ?? {};
      return [
        key,
        {
          ...BASE,
          ...hour,
          drift: [i * 37, 0, i * 11],
          ...own,
          uniforms: { ...hour.uniforms, ...own.uniforms },
          grade: { ...hour.grade, ...own.grade },
        },
      ];
    }),
  );
}
