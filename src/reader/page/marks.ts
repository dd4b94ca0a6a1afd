import type { AyahRef } from '@/core/quran/units';
import { ink } from '@/src/quran/inks';

/** The marks on a page. Ayahs are given by their `noteKey`, or "" if there is none on this page. */
export type PageMarks = {
  heard: string;
  /** The number of the playing word in recitations, or 0. */
  word: number;
  cursor: string;
  selected: string;
  saved: ReadonlySet<string>;
  notes: Readonly<Record<string, unknown>>;
};

/** The colour under an ayah. */
export function bedOf({ selected, heard, cursor }: PageMarks, key: string, heardInk: string) {
  if (key === selected) return ink.sel;
  if (key === heard) return heardInk;
  return key === cursor ? ink.bed : undefined;
}

export type PageHandlers = {
  /** Null for a tap beside the ayahs. `onSign`: on the sign at the end of an ayah. */
  tap: (ayah: AyahRef | null, onSign: boolean) => void;
  hold: (ayah: AyahRef) => void;
  say: (text: string) => void;
};
