export type GeoPoint = { lat: number; lng: number };

export type LocationPermission = {
  granted: boolean;
  canAskAgain: boolean;
  /** False when the user gives the app only a rough position. */
  precise: boolean;
};

/** The names a geocoder gives a point; any of them may be empty. */
type PointNames = { city: string; subregion: string; region: string };

/** Told when the phone crosses the fence, also to an app that is started for it alone. */
export type FenceEvent = { crossed: 'in' | 'out' } | { error: string };

export type Location = {
  /** Reads what was allowed; never asks. */
  permission(): Promise<LocationPermission>;
  askPermission(): Promise<LocationPermission>;
  /** The same for an app that is closed. */
  permissionWhileClosed(): Promise<LocationPermission>;
  askPermissionWhileClosed(): Promise<LocationPermission>;

  lastKnown(maxAgeMs: number): Promise<GeoPoint | null>;
  /** A fresh position, good to some hundred metres. Rejects when there is none; may take long. */
  current(): Promise<GeoPoint>;
  /** Follows the phone while the app is open, until the returned function is called. */
  watch(everyMetres: number, notify: (point: GeoPoint) => void): Promise<() => void>;
  /** What stands at a point, or null where no geocoder is. */
  namesAt(point: GeoPoint): Promise<PointNames | null>;

  /** Must run whenever the app's code is loaded: the phone then calls the task without any screen. */
  defineFence(task: string, run: (event: FenceEvent) => Promise<void>): void;
  /** Whether the phone still knows the task. */
  hasFence(task: string): Promise<boolean>;
  /** Keeps this one fence for the task, told when it is left. */
  drawFence(task: string, fence: GeoPoint & { id: string; metres: number }): Promise<void>;
  removeFence(task: string): Promise<void>;
};
