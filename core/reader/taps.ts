/** What a tap in the reader does. */
export type TapAct = {
  /** Moves the cursor to the ayah. */
  choose: boolean;
  bars: 'show' | 'hide' | 'keep';
  /** Shows what the ayah's sign stands for, or its meaning. */
  more: boolean;
};

type Tap = {
  barsShown: boolean;
  /** False for the paper between the ayahs. */
  onAyah?: boolean;
  /** The ayah is the chosen or the playing one. */
  isCurrent: boolean;
  /** On the sign of a page's ayah, or on words whose meaning is hidden. */
  asksMore: boolean;
};

/** If the bars are hidden, a tap only shows them. A tap on the current ayah hides them. */
export function tapAct({ barsShown, onAyah = true, isCurrent, asksMore }: Tap): TapAct {
  if (!barsShown) return { choose: false, bars: 'show', more: false };
  if (!onAyah) return { choose: false, bars: 'hide', more: false };
  return { choose: !isCurrent, bars: asksMore || !isCurrent ? 'keep' : 'hide', more: asksMore };
}
