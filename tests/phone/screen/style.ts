import {
  Align,
  Direction,
  Display,
  Edge,
  FlexDirection,
  Gutter,
  Justify,
  type Node,
  Overflow,
  PositionType,
  Wrap,
} from 'yoga-layout/load';
import type { View } from './view';

type Props = View['props'];
/** The name of a function of the engine, and the side that it is told. */
type Setter = readonly [name: string, ...side: number[]];

const { Left, Top, Right, Bottom, Start, End, Horizontal, Vertical, All } = Edge;
const SIDES = { Left, Top, Right, Bottom, Start, End, Horizontal, Vertical, '': All };
const PLACES = { left: Left, top: Top, right: Right, bottom: Bottom, start: Start, end: End, inset: All };
const LENGTHS = ['width', 'height', 'minWidth', 'minHeight', 'maxWidth', 'maxHeight', 'flexBasis'];
const SHARES = ['flex', 'flexGrow', 'flexShrink', 'aspectRatio'];

const setterOf = (prop: string) => `set${prop[0].toUpperCase()}${prop.slice(1)}`;
const onSides = (setter: string, before: string, after = '') =>
  Object.entries(SIDES).map(([side, edge]): [string, Setter] => [before + side + after, [setter, edge]]);

/** For the props that are numbers. */
const NUMBERS = new Map<string, Setter>([
  ...onSides('setMargin', 'margin'),
  ...onSides('setPadding', 'padding'),
  ...onSides('setBorder', 'border', 'Width'),
  ...Object.entries(PLACES).map(([prop, edge]): [string, Setter] => [prop, ['setPosition', edge]]),
  ...[...LENGTHS, ...SHARES].map((prop): [string, Setter] => [prop, [setterOf(prop)]]),
  ['gap', ['setGap', Gutter.All]],
  ['columnGap', ['setGap', Gutter.Column]],
  ['rowGap', ['setGap', Gutter.Row]],
]);

const word = (setter: string, words: object, without: number) => {
  const numbers = Object.entries(words).map(([name, number]): [string, number] => [
    name.toLowerCase(),
    number,
  ]);
  return { setter, numbers: new Map(numbers), without };
};

/** For the props that are words. `without` counts if there is none. */
const WORDS = new Map([
  ['direction', word('setDirection', Direction, Direction.Inherit)],
  ['flexDirection', word('setFlexDirection', FlexDirection, FlexDirection.Column)],
  ['flexWrap', word('setFlexWrap', Wrap, Wrap.NoWrap)],
  ['justifyContent', word('setJustifyContent', Justify, Justify.FlexStart)],
  ['alignContent', word('setAlignContent', Align, Align.FlexStart)],
  ['alignItems', word('setAlignItems', Align, Align.Stretch)],
  ['alignSelf', word('setAlignSelf', Align, Align.Auto)],
  ['overflow', word('setOverflow', Overflow, Overflow.Visible)],
  ['display', word('setDisplay', Display, Display.Flex)],
  ['position', word('setPositionType', PositionType, PositionType.Relative)],
]);

/** Tells the engine of the props that differ from those before (`YogaStylableProps.cpp`). */
export function setStyle(node: Node, props: Props, before: Props = {}) {
  const call = (name: string, ...given: unknown[]) =>
    (node as unknown as Record<string, (...given: unknown[]) => void>)[name](...given);
  for (const prop of new Set([...Object.keys(before), ...Object.keys(props)])) {
    const value = props[prop] ?? undefined;
    if (value === (before[prop] ?? undefined)) continue;
    const [setNumber, ...side] = NUMBERS.get(prop) ?? [];
    const named = WORDS.get(prop);
    if (setNumber) call(setNumber, ...side, value);
    else if (named) call(named.setter, named.numbers.get(String(value).replace('-', '')) ?? named.without);
  }
}
