import type { Portion } from '@/core/quran/units';

/** The report of a recitation from memory. It is stored whole. */
export type TasmiReport = {
  range: Portion;
  ayahs: TasmiAyah[];
  clean: number;
  prompted: number;
  corrected: number;
  unheard: number;
  /** The furthest ayah that was heard; 0 for none. */
  reached: number;
  seconds: number;
  /** In ms. */
  at: number;
  words: TasmiWord[];
  /** Where the user first slipped into a passage that sounds alike. */
  twin: TwinJump | null;
  /** Prompts by their weight; missing in the oldest reports. */
  promptWeight?: number;
};

export type TasmiMark = 'clean' | 'prompted' | 'corrected' | 'unheard';
export type TasmiAyah = { ayah: number; mark: TasmiMark; events: TasmiEvent[] };
/** `word` is the last that was heard, as the recogniser cuts the ayah; -1 before the first. */
export type TasmiEvent = { ayah: number; word: number; kind: string; t: number; detail?: string };
export type TasmiWord = {
  ayah: number;
  word: number;
  kind: 'hesitated' | 'prompted' | 'dropped';
  t: number;
};

export type WordPlace = { surah: number; ayah: number; word: number };
export type TwinJump = { t: number; from: WordPlace; to: WordPlace };
