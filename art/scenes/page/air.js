// Sky tables that every landscape shares: light through the air, scattered light, the clear sky, the clouds.
import { draw, program, target } from './gl.js';

const made = {};
const once = (name, build) => (made[name] ??= build());

export async function noiseVolume() {
  return once('noise', async () => {
    const size = 96,
      volume = target(size, size, { depth: size, repeat: true, bits: 16 });
    const shader = await program('noise-volume.glsl');
    for (let layer = 0; layer < size; layer++)
      await draw(shader, volume, { uSlice: (layer + 0.5) / size }, { layer });
    return volume;
  });
}

export const direction = ([azimuth, height]) => {
  const a = (azimuth * Math.PI) / 180,
    e = (height * Math.PI) / 180;
  return [Math.sin(a) * Math.cos(e), Math.sin(e), Math.cos(a) * Math.cos(e)];
};

// Light through the air and light scattered in it, for an amount of aerosol.
export async function airTables(haze) {
  const light = once('light', () => target(256, 64)),
    scatter = once('scatter', () => target(32, 32));
  const tables = { uHaze: haze, uLight: light, uScatter: scatter };
  await draw(await program('lut-light.glsl'), light, tables);
  await draw(await program('lut-scatter.glsl'), scatter, tables);
  return tables;
}

export async function air(hour) {
  const skyMap = once('sky', () => target(512, 256)),
    cloudMap = once('clouds', () => target(2048, 1024));
  const common = {
    ...(await airTables(hour.haze)),
    uSunDir: direction(hour.sun),
    uMoonDir: direction(hour.moon),
    uSunLight: hour.sunLight,
    uMoonLight: hour.moonLight,
    uSkyMap: skyMap,
    uNoise: await noiseVolume(),
    uCloudSpan: [38, 34],
    uAirglow: hour.airglow,
  };
  await draw(await program('sky-map.glsl'), skyMap, common);
  await draw(
    await program('cloud-map.glsl'),
    cloudMap,
    {
      ...common,
      uLow: hour.lowClouds,
      uHigh: hour.highClouds,
      uDrift: hour.drift,
      uGlow: hour.cloudGlow,
      uClear: hour.clear,
    },
    { tile: 640 },
  );
  return { ...common, uCloudMap: cloudMap, uStars: hour.stars, uMilkyWay: hour.milkyWay };
}
