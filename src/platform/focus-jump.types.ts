/** Lets the keyboard go on at the place that the user has jumped to, instead of at the top of its long list. */
export type FocusJump = (place: Element | undefined) => void;
