import { type AyahCue, ayahAt, type WordTimeline, wordAt } from '@/core/content/packs';

/** A word lights up this long before it sounds: drawing it takes about as long. */
const WORD_LEAD_MS = 50;
/** So far from the ayah that was playing the sound gets by a jump alone. */
const JUMP_MS = 3000;

type Sound = {
  cues: readonly AyahCue[];
  /** Where it is, in ms. */
  at: number;
  /** The ayah whose end is still to come. */
  playing: number;
};

/** The ayah that shows: the next one a little early, unless it won't simply follow. */
export function shownAyah({ cues, at, playing }: Sound, leadMs: number, follows: () => boolean): number {
  const shown = ayahAt(cues, at + leadMs);
  return shown > playing && !follows() ? playing : shown;
}

/** The word that shows, and in how long the next one does. */
export function shownWord(words: WordTimeline, at: number, rate: number) {
  const ahead = at + WORD_LEAD_MS * rate;
  const next = words.find(([ms]) => ms > ahead);
  return { word: wordAt(words, ahead), dueIn: next ? next[0] - ahead : 0 };
}

/** The ayah to which the sound was moved by somebody else, or 0: a lock screen doesn't ask. */
export function jumpedTo({ cues, at, playing }: Sound): number {
  const cue = cues[playing - 1];
  const sounds = Math.max(ayahAt(cues, at), 1);
  const jumped = cue && sounds !== playing && Math.max(cue.startMs - at, at - cue.endMs) >= JUMP_MS;
  return jumped ? sounds : 0;
}
