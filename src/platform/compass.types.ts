export type Heading = {
  /** Where the upper edge of the screen points, as the user holds it, in degrees clockwise from north. */
  degrees: number;
  /** 0 to 3, from useless to good; null where the phone doesn't say. */
  accuracy: number | null;
  /** From the pole, not from where the magnet points. */
  trueNorth: boolean;
};

export type Compass = {
  /** Whether the app may read it; never asks. */
  allowed(): Promise<boolean>;
  /** Asks the user, or leads to the phone's settings where asking is no longer possible. */
  ask(): Promise<boolean>;
  /** Tells each heading until the returned function is called. Null where there is no compass. */
  watch(notify: (heading: Heading) => void): Promise<(() => void) | null>;
};
