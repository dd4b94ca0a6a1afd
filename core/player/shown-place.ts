import { type AyahCue, ayahAtMs, type WordTimeline, wordAt } from '@/core/content/packs';

/** Words are highlighted this early, because drawing takes about as long. */
const WORD_LEAD_MS = 50;
/** A sound this far outside the ayah that was playing has been moved. */
const JUMP_MS = 3000;

type Sound = {
  cues: readonly AyahCue[];
  /** Where it is, in ms. */
  at: number;
  /** The ayah that hasn't ended yet. */
  playing: number;
};

/** Returns the ayah to show. The next one shows a little early, unless a silence or a jump comes before it. */
export function shownAyah({ cues, at, playing }: Sound, leadMs: number, follows: () => boolean): number {
  const shown = ayahAtMs(cues, at + leadMs);
  return shown > playing && !follows() ? playing : shown;
}

/** Returns the word to show, and in how many milliseconds of the sound the next one is due. */
export function shownWord(words: WordTimeline, at: number, rate: number) {
  const ahead = at + WORD_LEAD_MS * rate;
  const next = words.find(([ms]) => ms > ahead);
  return { word: wordAt(words, ahead), dueIn: next ? next[0] - ahead : 0 };
}

/** Returns the ayah that the lock screen moved the sound to, or 0. It does so without asking the app. */
export function jumpedTo({ cues, at, playing }: Sound): number {
  const cue = cues[playing - 1];
  const current = Math.max(ayahAtMs(cues, at), 1);
  const jumped = cue && current !== playing && Math.max(cue.startMs - at, at - cue.endMs) >= JUMP_MS;
  return jumped ? current : 0;
}
