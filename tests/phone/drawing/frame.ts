import type { View } from '../screen/view';
import { colorOf, lengthOf } from './html';

type Shadow = {
  offsetX: number;
  offsetY: number;
  blurRadius?: number;
  spreadDistance?: number;
  color?: number;
  inset?: boolean;
};

type Gradient = {
  type: string;
  colorStops: { color: number; position?: string | number | null }[];
  direction?: { type: string; value: number | string };
  shape?: string;
  size?: string | { x: string | number; y: string | number };
  position?: Record<string, string | number>;
};

/** What a view shows around and behind its content, as CSS. React Native names much of it in the same way. */
export function frameOf(props: View['props']) {
  const border: Record<string, unknown> = { 'border-style': 'solid', 'border-width': 0 };
  for (const [prop, value] of Object.entries(props)) {
    const [name, what] = /^border.*(Color|Width|Radius|Style)$/.exec(prop) ?? [];
    if (!name || value == null) continue;
    const own = name.replace(/[A-Z]/g, (letter) => `-${letter.toLowerCase()}`);
    border[own.replace('-start', '-left').replace('-end', '-right')] =
      what === 'Color' ? colorOf(value) : value;
  }
  const list = (name: string) => (props[name] ?? []) as never[];
  const { backgroundColor, opacity, overflow = 'visible', zIndex } = props;
  return {
    ...border,
    'background-color': backgroundColor == null ? null : colorOf(backgroundColor),
    'background-image': list('experimental_backgroundImage').map(gradientOf).join() || null,
    'box-shadow': list('boxShadow').map(shadowOf).join() || null,
    opacity: opacity == null ? null : String(opacity),
    overflow: overflow === 'visible' ? null : 'clip',
    transform:
      list('transform')
        .flatMap((step) => Object.entries(step).map(stepOf))
        .join(' ') || null,
    'transform-origin': list('transformOrigin').map(lengthOf).join(' ') || null,
    'z-index': zIndex == null ? null : String(zIndex),
  };
}

const shadowOf = ({ offsetX, offsetY, blurRadius = 0, spreadDistance = 0, color, inset }: Shadow) =>
  [offsetX, offsetY, blurRadius, spreadDistance]
    .map(lengthOf)
    .concat(colorOf(color ?? 0xff000000), inset ? 'inset' : '')
    .join(' ');

function gradientOf({ type, colorStops, direction, shape, size, position = {} }: Gradient) {
  const stops = colorStops.map(
    ({ color, position: at }) => `${colorOf(color)} ${at == null ? '' : lengthOf(at)}`,
  );
  const extent = typeof size === 'object' ? `${lengthOf(size.x)} ${lengthOf(size.y)}` : `${shape} ${size}`;
  const places = Object.entries(position).map(([side, length]) => `${side} ${lengthOf(length)}`);
  const angle = direction?.type === 'angle' ? `${direction.value}deg` : direction?.value;
  return `${type}(${[angle ?? `${extent} at ${places.join(' ')}`, ...stops].join()})`;
}

function stepOf([name, value]: [string, unknown]) {
  if (name === 'matrix') return `matrix3d(${value})`;
  return `${name}(${name.startsWith('translate') ? lengthOf(value) : value})`;
}
