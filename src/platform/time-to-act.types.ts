/** Lengthens the time for which a button can be pressed, for users who reach it only after all others before it. */
export type TimeToAct = (ms: number) => number;

export const LONGER = 4;
