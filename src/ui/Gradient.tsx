import type { ReactNode } from 'react';
import {
  type BackgroundImageValue,
  type StyleProp,
  View,
  type ViewProps,
  type ViewStyle,
} from 'react-native';
import { backgroundImage } from '@/src/platform/background-image';

/** Keep specs in constants, since each object is converted only once. */
export type GradientSpec = {
  /** Position from 0 to 1, colour, and for a hex colour an opacity. */
  stops: readonly (readonly [at: number, color: string, opacity?: number])[];
} & (
  | {
      /** Degrees, or the side or corner where it ends. */
      linear: number | string;
      radial?: undefined;
    }
  | {
      /** An ellipse: its centre and its two radii as shares of the view's width and height. */
      radial: { at: readonly [x: number, y: number]; radius: readonly [x: number, y: number] };
      linear?: undefined;
    }
);

type Props = {
  spec: GradientSpec;
  style?: StyleProp<ViewStyle>;
  pointerEvents?: ViewProps['pointerEvents'];
  testID?: string;
  children?: ReactNode;
};

export const Gradient = ({ spec, style = FILL, ...view }: Props) => (
  <View style={[style, backgroundImage(gradientBackground(spec))]} {...view} />
);

const FILL: ViewStyle = { width: '100%', height: '100%' };

const converted = new WeakMap<GradientSpec, readonly [BackgroundImageValue]>();

export function gradientBackground(spec: GradientSpec) {
  const known = converted.get(spec);
  if (known) return known;
  const background = [gradientImage(spec)] as const;
  converted.set(spec, background);
  return background;
}

function gradientImage({ stops, linear, radial }: GradientSpec): BackgroundImageValue {
  const colorStops = stops.map(([at, color, opacity]) => ({
    color: stopColor(color, opacity),
    positions: [percent(at)],
  }));
  if (!radial) {
    const direction = typeof linear === 'number' ? `${linear}deg` : `to ${linear}`;
    return { type: 'linear-gradient', direction, colorStops };
  }
  const [x, y] = radial.radius.map(percent);
  const [left, top] = radial.at.map(percent);
  return { type: 'radial-gradient', shape: 'ellipse', size: { x, y }, position: { left, top }, colorStops };
}

export function stopColor(color: string, opacity?: number) {
  if (opacity === undefined) return color;
  const digits = /^#([\da-f]{3}|[\da-f]{6})$/i.exec(color)?.[1];
  if (!digits) throw new Error(`Gradient: an opacity needs a hex colour, not "${color}"`);
  const pairs = digits.length === 3 ? [...digits].map((digit) => digit + digit) : digits.match(/../g);
  const [red, green, blue] = (pairs ?? []).map((pair) => Number.parseInt(pair, 16));
  return `rgba(${red}, ${green}, ${blue}, ${opacity})`;
}

export const percent = (part: number) => `${Number((part * 100).toFixed(4))}%`;
