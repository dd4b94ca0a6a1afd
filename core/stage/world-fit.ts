import type { Size } from '@/core/stage/falak/camera';

// How the falak's picture and the ayah's words find room on the stage.

/** The lowest dial that is worth fitting above the words; on a smaller stage the words may cover some of it. */
export const FALAK_MIN_DIAL = 80;
const FALAK_LEAST_SHARE = 0.62;
export const AYAH_FIT_MIN = 0.55;

/** A point (x, y) of the picture stands at (x × scale + left, y × scale + top) of the stage. */
export type FalakFit = { scale: number; left: number; top: number; wordsTop: number };

/** The dial stands whole between the chrome and its words. */
export function falakStageFit(
  stage: Size,
  frame: Size,
  dial: { y: number; h: number },
  top: number,
  bottom: number,
  room: number,
): FalakFit {
  const dialBottom = dial.y + dial.h;
  const wide = stage.w / frame.w;
  let scale = wide;
  let placedTop = Math.min(26, top + 8 - dial.y * scale);
  if (placedTop + dialBottom * scale + 8 + room > stage.h - bottom) {
    const fitting = (stage.h - bottom - room - 8 - (top - 4)) / dial.h;
    const small = fitting * dial.h < FALAK_MIN_DIAL;
    scale = small ? Math.max(FALAK_LEAST_SHARE * wide, fitting) : Math.min(wide, fitting);
    placedTop = top - 4 - dial.y * scale;
  }
  return {
    scale,
    left: (stage.w - frame.w * scale) / 2,
    top: placedTop,
    wordsTop: placedTop + dialBottom * scale + 4,
  };
}

/** On a low stage the dial stands at the start, as high as there is room, and its words in the other half. */
export function falakSideFit(
  stage: Size,
  dial: { x: number; y: number; w: number; h: number },
  top: number,
  bottom: number,
  room: number,
): FalakFit {
  const high = stage.h - top - bottom;
  const scale = Math.min(high / dial.h, (0.46 * stage.w) / dial.w);
  return {
    scale,
    left: 0.27 * stage.w - (dial.x + dial.w / 2) * scale,
    top: top + high / 2 - (dial.y + dial.h / 2) * scale,
    wordsTop: top + Math.max(0, (high - room) / 2),
  };
}

/** The picture covers the stage, and the Earth's edge, highest at `apex`, stands above the words. */
export function falakEdgeFit(
  stage: Size,
  frame: Size,
  apex: number,
  top: number,
  bottom: number,
  room: number,
): FalakFit {
  const scale = Math.max(stage.w / frame.w, stage.h / frame.h);
  const wanted = Math.max(stage.h - bottom - room - 30, top) - apex * scale;
  const placedTop = Math.min(0, Math.max(stage.h - frame.h * scale, wanted));
  return {
    scale,
    left: (stage.w - frame.w * scale) / 2,
    top: placedTop,
    wordsTop: placedTop + apex * scale + 30,
  };
}

/** The factor by which the ayah's words shrink, with a little to spare. */
export function ayahFit(factor: number, measured: number, available: number) {
  if (!(measured > 0 && available > 0 && measured > available + 1)) return factor;
  return Math.max(AYAH_FIT_MIN, Math.floor(((factor * available) / measured) * 0.98 * 100) / 100);
}
