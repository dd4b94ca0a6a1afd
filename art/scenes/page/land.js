// Landscapes: the sky of the hour, the land of the place, one shader for the scene.

import { air } from './air.js';
import { expose } from './expose.js';
import { heightTexture, program } from './gl.js';
import { erode } from './terrain.js';

const lands = new Map();

function land({ seed, shape, erosion }) {
  const { size, data } = erode(seed, shape, erosion);
  return heightTexture(size, data);
}

export async function paintLand({ place, hour }, size) {
  if (!lands.has(place)) lands.set(place, land(place));
  const sky = await air(hour);
  const values = { ...sky, ...place.uniforms, ...hour.uniforms, uLand: lands.get(place), uSeed: 1 };
  await expose(await program(place.shader), values, size, hour.grade);
}
