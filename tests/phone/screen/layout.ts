import {
  type Config,
  Direction,
  Edge,
  Errata,
  loadYoga,
  MeasureMode,
  type Node,
  type Yoga,
} from 'yoga-layout/load';
import type { Device } from '../device';
import { styleOf } from './android-style';
import { loadShaper } from './fonts';
import { setStyle } from './style';
import { DENSITY, fitPieces, layText, type Piece, piecesOf, px, type Text } from './text';
import { isText, isWindow, type View } from './view';

/** Horizontal and vertical. */
export type Pair = [number, number];
type Sides = [left: number, top: number, right: number, bottom: number];
/** A view's size, and the places of the views inside, from its top left corner, or the lines of its text. */
export type Box = { size: Pair; border: Sides; padding: Sides; inside: Place[]; lines?: string[] };
export type Place = { view: View; at: Pair; box: Box };

let yoga: Yoga;
let config: Config;

/** Call it once before a phone starts. */
export async function loadLayout() {
  await loadShaper();
  if (yoga) return;
  yoga = await loadYoga();
  config = yoga.Config.create();
  config.setErrata(Errata.All); // as React Native does (`YogaLayoutableShadowNode.cpp`: `layoutTree`)
  config.setPointScaleFactor(DENSITY);
}

type Known = {
  view: View;
  node: Node;
  /** The nodes that the view's text measures. */
  leaves: Node[];
  inside: Known[];
  around?: Known;
  place?: Place;
};

/**
 * Lays the app's views out with Yoga, React Native's own engine. Keeps a node for each view, and looks only at those that
 * have changed.
 */
export class Layout {
  private readonly known = new Map<number, Known>();
  /** The views that were taken out of others. */
  private readonly loose = new Set<Known>();
  private readonly texts = new WeakMap<View, { pieces: Piece[]; laid: Map<string, Text> }>();

  constructor(private readonly device: Device) {}

  layOut(window: View): Place {
    const own = this.take(window);
    for (const each of this.loose) if (!each.around) this.forget(each);
    this.loose.clear();
    own.node.calculateLayout(...this.device.look.size, Direction.LTR);
    return this.placeOf(own);
  }

  /** Lets go of all views. The engine's nodes lie in a memory of their own. */
  end() {
    for (const own of this.known.values()) free(own);
    this.known.clear();
  }

  private styleOf = (view: View) => styleOf(view, this.device.look.size);

  private take(view: View, isOnBaseline = false): Known {
    const before = this.known.get(view.tag);
    if (before?.view === view) return before;
    const own: Known = before ?? { view, inside: [], ...this.makeNodes(view, isOnBaseline) };
    setStyle(own.node, this.styleOf(view), before && this.styleOf(before.view));
    if (before) for (const leaf of own.leaves) leaf.markDirty();
    this.known.set(view.tag, Object.assign(own, { view, place: undefined }));
    if (isDrawnWhole(view)) return own;
    const areOnBaseline = isOnBaseline || view.props.alignItems === 'baseline';
    const inside = view.children.map((child) => this.take(child, areOnBaseline));
    this.fill(own, inside);
    return own;
  }

  /** Puts views into a view, from the first one that differs from those before. */
  private fill(own: Known, inside: Known[]) {
    const first = inside.findIndex((each, at) => each !== own.inside[at]);
    const from = first < 0 ? inside.length : first;
    for (const each of own.inside.slice(from)) this.takeOut(each);
    for (let at = from; at < inside.length; at += 1) {
      this.takeOut(inside[at]);
      inside[at].around = own;
      own.node.insertChild(inside[at].node, at);
    }
    own.inside = inside;
  }

  private takeOut(own: Known) {
    own.around?.node.removeChild(own.node);
    own.around = undefined;
    this.loose.add(own);
  }

  private forget(own: Known) {
    for (const each of own.inside) if (each.around === own) this.forget(each);
    this.known.delete(own.view.tag);
    free(own);
  }

  private makeNodes(view: View, isOnBaseline: boolean): Pick<Known, 'node' | 'leaves'> {
    const node = yoga.Node.create(config);
    if (!isText(view)) return { node, leaves: [] };
    if (!isOnBaseline) {
      this.measure(node, view.tag, ({ height }) => height);
      return { node, leaves: [node] };
    }
    // Yoga's package can't ask a text for its baseline, but takes the lower edge of the first view inside for it.
    const leaves = [yoga.Node.create(config), yoga.Node.create(config)];
    this.measure(leaves[0], view.tag, ({ lines }) => lines[0].baseline);
    this.measure(leaves[1], view.tag, ({ lines, height }) => height - lines[0].baseline);
    for (const [at, leaf] of leaves.entries()) node.insertChild(leaf, at);
    return { node, leaves };
  }

  /** Gives a node the width of a text, and a height that comes from it. */
  private measure(node: Node, tag: number, heightOf: (text: Text) => number) {
    const { Exactly, Undefined } = MeasureMode;
    node.setMeasureFunc((width, widthMode, height, heightMode) => {
      const { view } = this.known.get(tag) as Known;
      const isExact = widthMode === Exactly;
      const text = this.textOf(view, widthMode === Undefined ? Number.POSITIVE_INFINITY : width, isExact);
      const own = heightOf(text) / DENSITY;
      return {
        width: isExact ? width : text.width / DENSITY,
        height: heightMode === Exactly ? height : heightMode === Undefined ? own : Math.min(own, height),
      };
    });
  }

  /** Reads what the engine has found. What is the same as before stays the same object. */
  private placeOf(own: Known): Place {
    const { view, node, place } = own;
    if (place && !node.hasNewLayout()) return place;
    node.markLayoutSeen();
    const { left, top, width, height } = node.getComputedLayout();
    const inside = own.inside
      .filter((each) => this.styleOf(each.view).display !== 'none')
      .map((each) => this.placeOf(each));
    const at: Pair = isWindow(view) ? [0, 0] : [left, top];
    const size: Pair = [width, height];
    if (place && areSame(place.at, at) && areSame(place.box.size, size) && areSame(place.box.inside, inside))
      return place;
    const border = sides((edge) => node.getComputedBorder(edge));
    const padding = sides((edge) => node.getComputedPadding(edge));
    own.place = { view, at, box: { size, border, padding, inside } };
    if (view.props.onTextLayout) {
      const { lines, words } = this.textIn(own.place);
      own.place.box.lines = lines.map(({ from, to }) => words.slice(from, to));
    }
    return own.place;
  }

  /** The text of a view as it is drawn: its lines have their places in the view, and `room` is what they may take. */
  textIn({ view, box }: Place, isRtl = false): Text & { room: Pair } {
    const [left, top, right, bottom] = box.border.map((length, side) => length + box.padding[side]);
    const inner: Pair = [box.size[0] - left - right, box.size[1] - top - bottom];
    const text = this.textOf(view, inner[0], true, box.size);
    const room: Pair = [px(inner[0]), px(inner[1])];
    const isCentered = view.name === 'AndroidTextInput' && !view.props.multiline;
    const down = px(top) + (isCentered ? (room[1] - text.height) / 2 : 0);
    const { textAlign } = text.pieces[0]?.props ?? {};
    const isAtRight = (textAlign === 'right') !== isRtl; // `TextLayoutManager.kt`: `getTextAlignment`
    const lines = text.lines.map((line) => {
      const spare = room[0] - line.width;
      const before = textAlign === 'center' ? spare / 2 : isAtRight ? spare : 0;
      return { ...line, left: px(left) + before, baseline: line.baseline + down };
    });
    return { ...text, lines, room };
  }

  /**
   * A view's text in a width of so many points. One that fits itself takes the whole size of its view for its room, whose
   * height Android knows only when it draws (`TextLayoutManager.cpp`: `doMeasure`).
   */
  private textOf(view: View, width: number, isExact: boolean, whole?: Pair): Text {
    const { textSize } = this.device.look;
    const known = this.texts.get(view) ?? { pieces: piecesOf(view, textSize), laid: new Map<string, Text>() };
    this.texts.set(view, known);
    const key = `${width} ${isExact} ${whole}`;
    const text = known.laid.get(key) ?? this.layText(view, known.pieces, width, isExact, whole);
    known.laid.set(key, text);
    return text;
  }

  private layText({ name, props }: View, pieces: Piece[], width: number, isExact: boolean, whole?: Pair) {
    const isOneLine = name === 'AndroidTextInput' && !props.multiline;
    const rules = isOneLine ? { ...props, numberOfLines: 1 } : props;
    const height = whole ? Math.round(px(whole[1])) : Number.POSITIVE_INFINITY;
    const fitted = props.adjustsFontSizeToFit
      ? fitPieces(pieces, px(whole?.[0] ?? width), height, rules)
      : pieces;
    return layText(fitted, px(width), isExact, rules);
  }
}

const areSame = (some: readonly unknown[], others: readonly unknown[]) =>
  some.length === others.length && some.every((each, at) => each === others[at]);

const sides = (lengthOf: (edge: Edge) => number): Sides => [
  lengthOf(Edge.Left),
  lengthOf(Edge.Top),
  lengthOf(Edge.Right),
  lengthOf(Edge.Bottom),
];

const free = ({ node, leaves }: Known) => {
  for (const each of new Set([...leaves, node])) each.free();
};

/** Android draws these with all that is inside. */
const isDrawnWhole = (view: View) => isText(view) || /^(RCTImageView|RNSVG\w+)$/.test(view.name);
