// How the falak's pictures were taken. The Earth's centre is the origin, its radius 1, its axis the z axis. The hours
// of the day lie in the plane of the equator: a dial angle is an hour angle in degrees, 0 at dhuhr.

export type Vector = readonly [x: number, y: number, z: number];

/** A pinhole camera: its place, the ways forward, right and up, and the plane of the dial. */
export type FalakCamera = {
  p: Vector;
  f: Vector;
  r: Vector;
  u: Vector;
  /** The dial's noon, and its hour angle of 90 degrees. */
  e1: Vector;
  e2: Vector;
  /** Focal length, in pixels of the reference frame. */
  fpx: number;
  /** Shift of the lens, in widths of the reference frame. */
  sx: number;
  sy: number;
  /** Radius of the ring of hours. */
  ring: number;
};

export type Size = { w: number; h: number };
export type FalakBox = Size & { x: number; y: number };
/** `near` when it lies on the camera's side of the Earth's centre. */
export type FalakPoint = { x: number; y: number; near: boolean };

/** Cameras count in its pixels, whatever the size of their pictures. */
const REFERENCE: Size = { w: 1920, h: 1080 };
/** Marks stand a little above the ground, where no hill hides them. */
const ABOVE_GROUND = 1.0015;

const dot = (a: Vector, b: Vector) => a[0] * b[0] + a[1] * b[1] + a[2] * b[2];
const radians = (degrees: number) => (degrees * Math.PI) / 180;

/** The unit vector towards a dial angle and a latitude. */
function towards({ e1, e2 }: FalakCamera, angle: number, latitude = 0): Vector {
  const [cos, sin] = [Math.cos(radians(angle)), Math.sin(radians(angle))];
  const [flat, high] = [Math.cos(radians(latitude)), Math.sin(radians(latitude))];
  return [
    flat * (e1[0] * cos + e2[0] * sin),
    flat * (e1[1] * cos + e2[1] * sin),
    flat * (e1[2] * cos + e2[2] * sin) + high,
  ];
}

/** Where a point stands in the reference frame, by its place around the Earth's centre. */
export function falakSpacePoint(camera: FalakCamera, [x, y, z]: Vector): FalakPoint {
  const { p, f, r, u, fpx, sx, sy } = camera;
  const way: Vector = [x - p[0], y - p[1], z - p[2]];
  const depth = dot(way, f);
  return {
    x: REFERENCE.w / 2 + (fpx * dot(way, r)) / depth - REFERENCE.w * sx,
    y: REFERENCE.h / 2 - (fpx * dot(way, u)) / depth + REFERENCE.w * sy,
    near: depth < -dot(p, f),
  };
}

/** Where an hour stands on the ring, in the reference frame. */
export function falakDialPoint(camera: FalakCamera, angle: number, ring = camera.ring): FalakPoint {
  const [x, y, z] = towards(camera, angle);
  return falakSpacePoint(camera, [x * ring, y * ring, z * ring]);
}

/** Where a place stands on the globe, in the reference frame, when the hour there is `angle`. */
export function falakCityPoint(camera: FalakCamera, angle: number, latitude: number): FalakPoint {
  const [x, y, z] = towards(camera, angle, latitude);
  return falakSpacePoint(camera, [x * ABOVE_GROUND, y * ABOVE_GROUND, z * ABOVE_GROUND]);
}

/** A point of the reference frame in the pixels of a picture that the camera took. */
export const falakOnFrame = (
  { sx, sy }: Pick<FalakCamera, 'sx' | 'sy'>,
  { w, h }: Size,
  { x, y, near }: FalakPoint,
): FalakPoint => ({
  x: x - REFERENCE.w / 2 + w / 2 + sx * (REFERENCE.w - w),
  y: y - REFERENCE.h / 2 + h / 2 - sy * (REFERENCE.w - w),
  near,
});
