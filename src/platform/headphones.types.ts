/** Told when headphones are pulled out or lost, before the phone's loudspeaker takes over. */
export type OnHeadphonesOut = (run: () => void) => () => void;
