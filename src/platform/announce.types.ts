/** Has a screen reader say what has changed elsewhere on the screen, where its user would have to search for it. */
export type Announce = (words: string) => void;
