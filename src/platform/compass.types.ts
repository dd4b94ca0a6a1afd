export type Heading = {
  /** Where the top of the phone points, in degrees clockwise from north. */
  degrees: number;
  /** 0 to 3, from useless to good; null where the phone doesn't say. */
  accuracy: number | null;
  /** From the pole, not from where the magnet points. */
  trueNorth: boolean;
};

/** Tells each heading until the returned function is called. Null where there is no compass. */
export type WatchHeading = (tell: (heading: Heading) => void) => Promise<(() => void) | null>;
