import Svg, { Path } from 'react-native-svg';
import { FACILITIES, type Glyph, ICONS, PLACES, PRAYERS, SETTINGS, TABS } from './glyphs';

export type IconName = keyof typeof ICONS | keyof typeof FACILITIES;
export type PrayerIconName = keyof typeof PRAYERS;
export type TabIconName = keyof typeof TABS;
type PlaceIconName = keyof typeof PLACES;
export type SettingsIconName = keyof typeof SETTINGS;

const NAMED: Record<IconName, Glyph> = { ...ICONS, ...FACILITIES };

export const ICON_NAMES = Object.keys(NAMED) as IconName[];

type Props<Name> = { name: Name; color: string; size?: number };

export const Icon = ({ name, size = 24, ...look }: Props<IconName> & { strokeWidth?: number }) => (
  <Drawing glyph={NAMED[name]} width={size} line={1.7} {...look} />
);

/** Its height is 36/44 of its width. */
export const PrayerIcon = ({ name, ...look }: { name: PrayerIconName; color: string; width?: number }) => (
  <Drawing glyph={PRAYERS[name]} canvas={PRAYER_CANVAS} width={26} line={1.8} {...look} />
);

export const TabIcon = ({ name, color, size = 20 }: Props<TabIconName>) => (
  <Drawing glyph={TABS[name]} width={size} line={1.7} color={color} />
);

export const PlaceIcon = ({ name, color, size = 24 }: Props<PlaceIconName>) => (
  <Drawing glyph={PLACES[name]} width={size} line={1.6} color={color} />
);

export const SettingsIcon = ({ name, color, size = 22 }: Props<SettingsIconName>) => (
  <Drawing glyph={SETTINGS[name]} width={size} line={1.7} color={color} />
);

export const MicIcon = ({ color, size = 20 }: { color: string; size?: number }) => (
  <Drawing glyph={ICONS.mic} width={size} line={1.8} color={color} />
);

const SQUARE = { width: 24, height: 24 };
const PRAYER_CANVAS = { width: 44, height: 36 };

/** Without it a browser makes an icon smaller beside a long text. */
export const FULL_SIZE = { flexShrink: 0 };

type DrawingProps = {
  /** Undefined for an unknown name from outside: the icon is then empty. */
  glyph?: Glyph;
  canvas?: { width: number; height: number };
  width: number;
  line: number;
  color: string;
  strokeWidth?: number;
};

function Drawing({ glyph, canvas = SQUARE, width, line, color, strokeWidth }: DrawingProps) {
  const own = strokeWidth ?? glyph?.stroke ?? line;
  return (
    <Svg
      width={width}
      height={(width * canvas.height) / canvas.width}
      viewBox={`0 0 ${canvas.width} ${canvas.height}`}
      fill="none"
      strokeLinecap="round"
      strokeLinejoin="round"
      aria-hidden
      style={FULL_SIZE}
    >
      {glyph?.solid && <Path d={glyph.d} fill={color} />}
      {glyph && !glyph.solid && <Path d={glyph.d} stroke={color} strokeWidth={own} />}
      {glyph?.details?.map(({ d, stroke = own, filled }) => (
        <Path key={d} d={d} stroke={color} strokeWidth={stroke} fill={filled ? color : 'none'} />
      ))}
    </Svg>
  );
}
