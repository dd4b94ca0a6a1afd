import type { AyahRef } from '@/core/quran/units';

/** What is marked on a page. Ayahs go by their `noteKey`; "" stands for none on this page. */
export type PageMarks = {
  heard: string;
  /** The cue of the word that is heard, or 0. */
  word: number;
  cursor: string;
  selected: string;
  saved: ReadonlySet<string>;
  notes: Readonly<Record<string, unknown>>;
};

export type PageHandlers = {
  /** Null beside the ayahs; `onSign` on the sign at the end of one. */
  tap: (ayah: AyahRef | null, onSign: boolean) => void;
  hold: (ayah: AyahRef) => void;
  say: (text: string) => void;
};
