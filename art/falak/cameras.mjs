// Where the falak's cameras stand. The globe's middle is the origin, its radius 1, its axis runs along z.
// The hours of the dial lie in the plane of the equator, counted from e1 (noon) towards e2 (sunset).
import { add, cross, dot, rad, slerp, turned, unit } from './vectors.mjs';

const HOURS = { e1: [-0.7445789, -0.6675344, 0], e2: [0.6675344, -0.7445789, 0] };

/**
 * The upright pictures and the wide ones. All cameras of a set count in the pixels of its `frame`. The Moon goes round
 * in `moonPath` radii, and a hold is dark under its `arc`, of which these are the middle and the radius.
 */
export const SETS = {
  phone: {
    frame: { w: 1080, h: 2400 },
    dial: {
      p: [-2.1697023, 4.1018257, 10.4223328],
      f: [0.1901802, -0.3595361, -0.9135454],
      r: [-0.6794021, 0.6235188, -0.3868295],
      u: [-0.7086919, -0.694232, 0.1256886],
      fpx: 3409.4258,
      sx: 0.012963,
      sy: -0.3240741,
      ...HOURS,
      ring: 1.3,
    },
    moonPath: 1.74,
    arc: [540, 2262, 880],
  },
  tablet: {
    frame: { w: 2560, h: 1600 },
    dial: {
      p: [-3.6557322, 4.0776644, 12.3003531],
      f: [0.2715107, -0.3028475, -0.9135454],
      r: [-0.9437188, -0.2700601, -0.1909513],
      u: [0.1888831, -0.9139754, 0.3591271],
      fpx: 5773.7069,
      sx: 0,
      sy: -0.0117188,
      ...HOURS,
      ring: 1.36,
    },
    moonPath: 1.62,
    arc: [1280, 2190, 1180],
  },
};

/** The direction of a dial angle and a latitude, in degrees. */
export function towards(angle, latitude = 0) {
  const [a, l] = [rad(angle), rad(latitude)];
  const flat = add(
    HOURS.e1.map((each) => each * Math.cos(a)),
    HOURS.e2,
    Math.sin(a),
  );
  return [Math.cos(l) * flat[0], Math.cos(l) * flat[1], Math.sin(l)];
}

/** A point just above the ground, where the app marks a place. */
export const ground = (angle, latitude) => towards(angle, latitude).map((each) => each * 1.0015);

/** The sun stands this far south in all pictures. */
export const SUN = towards(0, -18);

/** The pole of the Moon's path; core/stage/falak/moons.json has the Moons on it. */
export const MOON_POLE = towards(42.17, 62.26);

/** Where a camera of a set sees a point, in pixels of the frame. */
export function seen({ frame }, camera, point) {
  const way = add(point, camera.p, -1);
  const scale = camera.fpx / dot(way, camera.f);
  return [
    frame.w / 2 + scale * dot(way, camera.r) - camera.sx * frame.w,
    frame.h / 2 - scale * dot(way, camera.u) + camera.sy * frame.w,
  ];
}

/** Shifts the lens until a point stands where it should. */
function showing(set, camera, point, [x, y]) {
  const [left, top] = seen(set, { ...camera, sx: 0, sy: 0 }, point);
  return { ...camera, sx: (left - x) / set.frame.w, sy: (y - top) / set.frame.w };
}

/**
 * A camera above a place: it looks the way of the compass that `facing` says, from `range` radii away and
 * `height` degrees above the place's horizon, and shows the place `at` a point of the frame.
 */
export function over(set, { lat }, { angle, facing, height, range, fpx, at }) {
  const up = towards(angle, lat);
  const east = unit(cross([0, 0, 1], up));
  const level = add(
    cross(up, east).map((each) => each * Math.cos(rad(facing))),
    east,
    Math.sin(rad(facing)),
  );
  const f = add(
    level.map((each) => each * Math.cos(rad(height))),
    up,
    -Math.sin(rad(height)),
  );
  const r = unit(cross(f, up));
  const place = ground(angle, lat);
  return showing(set, { ...set.dial, p: add(place, f, -range), f, r, u: cross(r, f), fpx }, place, at);
}

/** The camera on its way from the dial down to a hold: `t` runs from 0 to 1, and the place never leaves its line. */
export function flight(set, { lat }, hold, t) {
  const { dial } = set;
  const place = ground(hold.angle, lat);
  const end = over(set, { lat }, hold);
  const [from, to] = [dial, end].map(({ p }) => add(p, place, -1));
  const [far, near] = [from, to].map((each) => Math.hypot(...each));
  const away = slerp(unit(from), unit(to), t);
  const range = far * (near / far) ** t;
  const [a, b] = [seen(set, dial, place), hold.at];
  return showing(
    set,
    {
      ...dial,
      ...turned(dial, end, t),
      p: add(place, away, range),
      fpx: dial.fpx * (end.fpx / dial.fpx) ** t,
    },
    place,
    a.map((each, i) => each + (b[i] - each) * t),
  );
}
