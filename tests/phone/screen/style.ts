import type { View } from './view';

export type Axis = 0 | 1;
/** Of the horizontal and the vertical axis. */
export type Pair<Value = number> = [Value, Value];
export const pair = <Value>(of: (axis: Axis) => Value): Pair<Value> => [of(0), of(1)];

/** How React Native names the ends of both axes, the most exact name first. */
const SIDES = [
  [
    ['Left', 'Start', 'Horizontal', ''],
    ['Right', 'End', 'Horizontal', ''],
  ],
  [
    ['Top', 'Vertical', ''],
    ['Bottom', 'Vertical', ''],
  ],
];
const EDGES = [
  [
    ['left', 'start', 'inset'],
    ['right', 'end', 'inset'],
  ],
  [
    ['top', 'inset'],
    ['bottom', 'inset'],
  ],
];

export type Style = ReturnType<typeof readStyle>;
const known = new WeakMap<object, Style>();

/** What a view's props say about its place and size, by axis. */
export function styleOf({ props }: View): Style {
  const style = known.get(props) ?? readStyle(props);
  known.set(props, style);
  return style;
}

function readStyle(props: View['props']) {
  const first = (names: string[]) => {
    for (const name of names) if (props[name] != null) return props[name];
  };
  const ends = (axis: Axis, before: string, after = ''): Pair =>
    pair((end) => Number(first(SIDES[axis][end].map((side) => before + side + after))) || 0);
  const flex = Number(props.flex ?? 0);
  return {
    main: (String(props.flexDirection).startsWith('row') ? 0 : 1) as Axis,
    scrolls: props.overflow === 'scroll',
    position: props.display === 'none' ? 'none' : props.position === 'absolute' ? 'free' : 'flow',
    size: [props.width ?? undefined, props.height ?? undefined],
    least: [props.minWidth, props.minHeight],
    most: [props.maxWidth, props.maxHeight],
    edges: pair((axis) => pair((end) => first(EDGES[axis][end]))),
    margin: pair((axis) => ends(axis, 'margin')),
    padding: pair((axis) => {
      const [space, border] = [ends(axis, 'padding'), ends(axis, 'border', 'Width')];
      return pair((end) => space[end] + border[end]);
    }),
    gap: pair((axis) => Number(props[axis ? 'rowGap' : 'columnGap'] ?? props.gap ?? 0)),
    grow: Number(props.flexGrow ?? Math.max(0, flex)),
    shrink: Number(props.flexShrink ?? 0),
    basis: props.flexBasis ?? (flex > 0 ? 0 : undefined),
    justify: props.justifyContent,
    align: props.alignItems ?? 'stretch',
    alignSelf: props.alignSelf === 'auto' ? undefined : props.alignSelf,
  };
}

/** A length in points. Undefined if the content decides it. */
export function lengthIn(room: number, length: unknown): number | undefined {
  if (typeof length === 'number') return length;
  if (typeof length !== 'string' || !length.endsWith('%') || !Number.isFinite(room)) return undefined;
  return (Number.parseFloat(length) / 100) * room;
}
