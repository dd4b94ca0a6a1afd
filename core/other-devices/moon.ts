/** The lit part of the moon as an SVG path around the origin, and its share of the disc. */
export type MoonShape = { path: string; lit: number; waxing: boolean };

const LUNAR_MONTH_DAYS = 29.53;

export function moonShape(hijriDay: number, radius = 100): MoonShape {
  const day = Math.min(30, Math.max(1, hijriDay));
  const angle = ((day - 0.5) / LUNAR_MONTH_DAYS) * 2 * Math.PI;
  const waxing = angle < Math.PI;
  const gibbous = Math.cos(angle) < 0;
  const [outer, inner] = [radius, Math.abs(Math.cos(angle)) * radius].map(
    (size) => Math.round(size * 100) / 100,
  );
  // Along the moon's own edge, and back along the edge of the shadow, which bulges to one side or the other.
  const edge = `A${outer},${outer} 0 0 ${waxing ? 1 : 0} 0,${outer}`;
  const shadow = `A${inner},${outer} 0 0 ${waxing === gibbous ? 1 : 0} 0,${-outer}`;
  return { path: `M0,${-outer} ${edge} ${shadow}Z`, lit: (1 - Math.cos(angle)) / 2, waxing };
}
