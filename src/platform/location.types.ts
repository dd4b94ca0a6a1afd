import type { GeoPoint } from '@/core/prayer/geo';

export type LocationPermission = {
  granted: boolean;
  canAskAgain: boolean;
  /** False if the user allows only a rough position. */
  precise: boolean;
};

/** The place names at a point, as the geocoder gives them. Any may be "". */
type PointNames = { city: string; subregion: string; region: string };

/** The phone has crossed the fence. Android may start the app just to handle this. */
export type FenceEvent = { crossed: 'in' | 'out' } | { error: string };

export type Location = {
  /** The current permission. Never asks. */
  permission(): Promise<LocationPermission>;
  askPermission(): Promise<LocationPermission>;
  /** The permission to use the location while the app is closed. */
  permissionWhileClosed(): Promise<LocationPermission>;
  askPermissionWhileClosed(): Promise<LocationPermission>;

  lastKnown(maxAgeMs: number): Promise<GeoPoint | null>;
  /**
   * A new position, accurate to some hundred metres. May take long, and rejects if there is none. While the phone's
   * location is off, `ask` lets the phone ask the user to turn it on.
   */
  current(ask: boolean): Promise<GeoPoint>;
  /** Notifies new positions while the app is open. Returns a function that stops this. */
  watch(everyMetres: number, notify: (point: GeoPoint) => void): Promise<() => void>;
  /** The place names at a point, or null if there is no geocoder. */
  namesAt(point: GeoPoint): Promise<PointNames | null>;

  /** Call this whenever the app's code loads, since the phone runs the task without any screen. */
  defineFence(task: string, run: (event: FenceEvent) => Promise<void>): void;
  /** Whether the phone still watches a fence for the task. */
  hasFence(task: string): Promise<boolean>;
  /** Replaces the task's fence. The task runs when the phone leaves it. */
  drawFence(task: string, fence: GeoPoint & { id: string; metres: number }): Promise<void>;
  removeFence(task: string): Promise<void>;
};
