export type Heading = {
  /** Where the upper edge of the screen points, in degrees clockwise from north. */
  degrees: number;
  /** 0 (useless) to 3 (good); null if unknown. */
  accuracy: number | null;
  /** Measured from true north, not from magnetic north. */
  trueNorth: boolean;
};

export type Compass = {
  /** Whether the app has the permission. Never asks. */
  allowed(): Promise<boolean>;
  /** Asks the user, or opens the phone's settings if asking is no longer possible. */
  ask(): Promise<boolean>;
  /** Notifies each heading. Returns a function that stops this, or null if there is no compass. */
  watch(notify: (heading: Heading) => void): Promise<(() => void) | null>;
};
