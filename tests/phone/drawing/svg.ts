import type { View } from '../screen/view';
import { colorOf, tag } from './html';

const CAPS = ['butt', 'round', 'square'];
const JOINS = ['miter', 'round', 'bevel'];
const PLACES = /^([cf]?[xy]|[xy][12]|r[xy]?|d|width|height|opacity)$/;

type Write = (value: never) => unknown;
const brush: Write = (value: { type: number; payload?: number; brushRef?: string } | null) =>
  value?.type === 0 ? colorOf(value.payload) : value?.type === 1 ? `url(#${value.brushRef})` : 'none';
const same: Write = (value) => value;

/** What a shape hands on to those inside, with how SVG writes it. */
const STYLE: Record<string, readonly [name: string, write: Write]> = {
  fill: ['fill', brush],
  fillOpacity: ['fill-opacity', same],
  fillRule: ['fill-rule', (value) => (value === 0 ? 'evenodd' : 'nonzero')],
  stroke: ['stroke', brush],
  strokeWidth: ['stroke-width', same],
  strokeOpacity: ['stroke-opacity', same],
  strokeLinecap: ['stroke-linecap', (value) => CAPS[value]],
  strokeLinejoin: ['stroke-linejoin', (value) => JOINS[value]],
  strokeDasharray: ['stroke-dasharray', same],
};

/** Writes a view of react-native-svg as the SVG that it was made from (`SvgView.java`, `RenderableView.java`). */
export function svgOf({ name, props, children }: View): string {
  const form = name.replace(/^RNSVG(Group$)?/, '').replace(/^[A-Z]/, (letter) => letter.toLowerCase()) || 'g';
  const inside = children.map(svgOf).join('');
  if (form === 'svgViewAndroid') {
    const { minX = 0, minY = 0, vbWidth, vbHeight } = props;
    const viewBox = vbWidth ? `${minX} ${minY} ${vbWidth} ${vbHeight}` : null;
    return tag('svg', inside, { width: '100%', height: '100%', viewBox });
  }
  const own: Record<string, unknown> = {};
  for (const [prop, value] of Object.entries(props)) if (PLACES.test(prop)) own[prop] = value;
  for (const prop of (props.propList ?? []) as string[]) {
    const [attribute, write] = STYLE[prop] ?? [];
    if (attribute && write) own[attribute] = write(props[prop] as never);
  }
  if (props.matrix) own.transform = `matrix(${props.matrix})`;
  if (!form.endsWith('Gradient')) return tag(form, inside, own);
  const gradient = props.gradient as number[];
  const stops = gradient.map((offset, at) =>
    at % 2 ? '' : tag('stop', '', { offset, 'stop-color': colorOf(gradient[at + 1]) }),
  );
  const gradientUnits = props.gradientUnits === 0 ? 'objectBoundingBox' : 'userSpaceOnUse';
  return tag(form, stops.join(''), { ...own, id: props.name, r: props.rx, gradientUnits });
}
