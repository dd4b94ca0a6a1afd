// Space pictures: one shader each, some with texture files.

import { airTables, noiseVolume } from './air.js';
import { expose } from './expose.js';
import { imageTexture, program } from './gl.js';

const images = new Map();

export async function paintCosmos({ cosmos }, size) {
  const textures = cosmos.haze ? await airTables(cosmos.haze) : {};
  for (const [name, file] of Object.entries(cosmos.images ?? {})) {
    if (!images.has(file)) images.set(file, await imageTexture(`/modules/${file}`));
    textures[name] = images.get(file);
  }
  const values = { uNoise: await noiseVolume(), ...textures, ...cosmos.uniforms };
  await expose(await program(cosmos.shader, cosmos.defines), values, size, cosmos.grade);
}
