import { type FalakFit, falakEdgeFit, falakSideFit } from '@/core/stage/world-fit';
import type { FalakBox } from './camera';
import { dialFit } from './marks';
import { falakPlacement } from './placement';
import type { FalakRender } from './render';

// How the falak's pictures, its words and the prayers' names share the stage.

/** `top`, `right`, `bottom` and `left` are what the home's bars and the phone's edges cover. */
type FalakStage = {
  width: number;
  height: number;
  top: number;
  right: number;
  bottom: number;
  left: number;
  /** A low stage, as on a phone that lies on its side. */
  compact: boolean;
};

type FalakLayout = {
  fit: FalakFit;
  /** The place of the picture with which a dive ends. */
  edgeFit: FalakFit;
  /** Where the prayers' names may stand. */
  labelRoom: FalakBox;
  /** The words' place beside the dial. Null if they stand below it. */
  column: { left: number; width: number } | null;
};

/** The least heights of the dial and of the words on an upright stage. */
const MIN_DIAL = 130;
const MIN_WORDS = 90;
/** Free between a name and the stage's edge. */
const EDGE_MARGIN = 8;
/** Half of the width of the deck's handle, which stands in the middle below the stage. */
const HALF_HANDLE = 20;
/** The room for the names over and under the ring of a wide picture, in type sizes. */
const LABEL_ROOM = { over: 3.1, under: 1.7 };
/** Wide pictures of a dive are black at the bottom, so the stage may be higher than they are, by this factor. */
const BLACK_BELOW = 1.25;

const isWide = ({ fit }: FalakRender) => fit === 'cover';

/** The height that the words can have. On an upright stage the dial above them keeps half of it. */
export function maxWordsHeight(render: FalakRender, { height, top, bottom, compact }: FalakStage): number {
  const free = height - top - bottom;
  return compact || isWide(render) ? free : Math.max(MIN_WORDS, free - Math.max(MIN_DIAL, free / 2));
}

/** `labelSize` is the type size of the prayers' names. */
export function falakLayout(
  render: FalakRender,
  stage: FalakStage,
  wordsHeight: number,
  labelSize: number,
): FalakLayout {
  const { width, height, top, right, bottom, left, compact } = stage;
  const { frame, dialBox, arc } = render;
  const size = { w: width, h: height };
  const edge = isWide(render) ? { w: frame.w, h: frame.h * BLACK_BELOW } : frame;
  const edgeFit = falakEdgeFit(size, edge, arc.apex, top, bottom, wordsHeight);
  const labelRoom = (x: number, end: number, lowest = height - bottom) => ({
    x,
    y: top - 2,
    w: end - x,
    h: lowest - top + 2,
  });

  if (isWide(render)) {
    const insets = { top, right, bottom: bottom + LABEL_ROOM.under * labelSize, left };
    const screen = { width, height, insets, topBar: LABEL_ROOM.over * labelSize, textHeight: wordsHeight };
    const { text, ...dial } = falakPlacement(screen, render, dialBox);
    return {
      fit: { scale: dial.scale, left: dial.left, top: dial.top, wordsTop: text.y },
      edgeFit,
      labelRoom: labelRoom(text.x + text.w, width - right - EDGE_MARGIN),
      column: { left: text.x, width: text.w },
    };
  }
  if (compact)
    return {
      fit: falakSideFit(size, dialBox, top + labelSize, bottom, wordsHeight),
      edgeFit,
      labelRoom: labelRoom(EDGE_MARGIN, width / 2),
      column: { left: width / 2 + HALF_HANDLE, width: width / 2 - HALF_HANDLE - right },
    };
  const fit = dialFit(render, size, top, bottom, wordsHeight, labelSize);
  return {
    fit,
    edgeFit,
    labelRoom: labelRoom(EDGE_MARGIN, width - EDGE_MARGIN, fit.wordsTop),
    column: null,
  };
}
