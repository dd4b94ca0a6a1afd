// Landscapes: the sky of the hour, the land of the place, one shader for the scene.

import { air } from './air.js';
import { finish } from './finish.js';
import { draw, heightTexture, program, target } from './gl.js';
import { erode } from './terrain.js';

const lands = new Map();
let canvas;

function land({ seed, shape, erosion }) {
  const { size, data } = erode(seed, shape, erosion);
  return heightTexture(size, data);
}

export async function paintLand({ place, hour }, { width, height, samples }) {
  if (!lands.has(place)) lands.set(place, land(place));
  if (canvas?.width !== width) canvas = target(width, height);
  const sky = await air(hour);
  await draw(
    await program(place.shader),
    canvas,
    {
      ...sky,
      ...place.uniforms,
      ...hour.uniforms,
      uLand: lands.get(place),
      uSamples: samples,
      uSeed: 1,
    },
    { tile: 640 },
  );
  await finish(canvas, hour.grade);
}
