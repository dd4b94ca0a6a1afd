// Space pictures: one shader each, some with texture files.

import { airTables, noiseVolume } from './air.js';
import { finish } from './finish.js';
import { draw, imageTexture, program, target } from './gl.js';

const images = new Map();
let canvas;

export async function paintCosmos({ cosmos }, { width, height, samples }) {
  const textures = cosmos.haze ? await airTables(cosmos.haze) : {};
  for (const [name, file] of Object.entries(cosmos.images ?? {})) {
    if (!images.has(file)) images.set(file, await imageTexture(`/modules/${file}`));
    textures[name] = images.get(file);
  }
  if (canvas?.width !== width) canvas = target(width, height);
  const shader = await program(cosmos.shader, cosmos.defines);
  await draw(
    shader,
    canvas,
    { uNoise: await noiseVolume(), uSamples: samples, ...textures, ...cosmos.uniforms },
    { tile: 640 },
  );
  await finish(canvas, cosmos.grade);
}
