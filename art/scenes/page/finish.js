// The darkroom: glow around bright parts, film curve and colour grade, onto the canvas.
import { draw, program, target } from './gl.js';

const LEVELS = 6;
let levels;

export const GRADE = {
  exposure: 1,
  bloom: 0.12,
  contrast: 1.3,
  saturation: 1.25,
  vignette: 0.22,
  grain: 0.008,
  tint: [1, 1, 1],
  shadows: [0, 0, 0],
  lights: [0, 0, 0],
};

export async function finish(picture, grade) {
  const g = { ...GRADE, ...grade };
  if (levels?.[0].width !== picture.width >> 1) {
    levels = Array.from({ length: LEVELS }, (_, i) =>
      target(Math.max(2, picture.width >> (i + 1)), Math.max(2, picture.height >> (i + 1))),
    );
    levels.out = levels.map((l) => target(l.width, l.height));
  }
  const bright = await program('post-bright.glsl'),
    spread = await program('post-spread.glsl');
  let from = picture;
  for (const level of levels) {
    await draw(bright, level, { uPicture: from });
    from = level;
  }
  for (let i = LEVELS - 2; i >= 0; i--) {
    await draw(spread, levels.out[i], {
      uPicture: levels[i],
      uWide: i === LEVELS - 2 ? levels[i + 1] : levels.out[i + 1],
      uMix: 0.62,
    });
  }
  await draw(await program('post-grade.glsl'), null, {
    uPicture: picture,
    uWide: levels.out[0],
    uExposure: g.exposure,
    uBloom: g.bloom,
    uContrast: g.contrast,
    uSaturation: g.saturation,
    uVignette: g.vignette,
    uGrain: g.grain,
    uTint: g.tint,
    uShadows: g.shadows,
    uLights: g.lights,
  });
}
