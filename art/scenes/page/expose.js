// Draws a scene and hands it to the darkroom.
import { finish } from './finish.js';
import { draw, program, target } from './gl.js';

/** Around the columns that are kept, a picture this many times smaller is enough: it only lends them its glow. */
const COARSE = 4;
let canvas, coarse;

export async function expose(shader, values, { width, height, samples, columns }, grade) {
  if (canvas?.width !== width) {
    canvas = target(width, height);
    coarse = target(width / COARSE, height / COARSE);
  }
  if (columns) {
    await draw(shader, coarse, { ...values, uSamples: 4 }, { tile: 640 });
    await draw(await program('post-spread.glsl'), canvas, { uPicture: coarse, uWide: coarse, uMix: 0 });
  }
  const [from, to] = columns ?? [0, width];
  await draw(shader, canvas, { ...values, uSamples: samples }, { tile: 640, from, to });
  await finish(canvas, grade);
}
