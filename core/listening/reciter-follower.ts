import { log } from '@/core/document/log';
import type { WordPlace } from '@/recognition/quran/places';
import type { ListenerState } from './listener-state';
import type { RecitationMessage } from './messages';
import { type TwinEvent, TwinTracker } from './twin-tracker';
import type { TwinIndex } from './twins';
import type { WordBook } from './word-book';

type Patch = Partial<ListenerState>;

/** A slide into another passage that begins alike. */
export type TwinJump = Extract<TwinEvent, { type: 'twin-jump' }>;

/** What a message changes in the listener's state, and the slide that it reveals. */
type Step = { patch: Patch; jump?: TwinJump };

const NO_CHANGE: Step = { patch: {} };
const MATCHED_MAX = 30;

/** Follows where the reciter is, by the recogniser's messages and by passages that begin alike. */
export class ReciterFollower {
  private readonly twins: TwinTracker;
  /** How much of the transcript the twin tracker has seen. */
  private transcriptLength = 0;

  constructor(
    private readonly book: WordBook,
    twins: TwinIndex,
  ) {
    this.twins = new TwinTracker(book, twins);
  }

  reset() {
    this.twins.reset();
    this.restartTranscript();
  }

  /** Call this when the recogniser begins a new transcript. */
  restartTranscript() {
    this.transcriptLength = 0;
  }

  /** `soundSeconds`: the time since the first sound. */
  follow(message: RecitationMessage, state: ListenerState, soundSeconds: number): Step {
    const { t } = message;
    switch (message.type) {
      case 'located': {
        if (!this.isAccepted(message, message)) return NO_CHANGE;
        const lockSeconds = state.lockSeconds ?? soundSeconds;
        return this.placeFound(t, message, state, { engine: 'located', lockSeconds });
      }
      case 'relocated': {
        if (!this.isAccepted(message, message.to)) return NO_CHANGE;
        const relocated = state.relocated + 1;
        return this.placeFound(t, message.to, state, { engine: 'relocated', relocated });
      }
      case 'lost':
        log('listener-lost');
        return { patch: { engine: 'lost', lost: state.lost + 1 } };
      case 'idle':
        return { patch: { engine: `idle(${message.reason})` } };
      case 'cursor': {
        if (!this.twins.accepts(t, message.surah)) return NO_CHANGE;
        const patch = { ...this.patchFor(message, state), totalWords: message.total };
        return withTwins(patch, this.twins.cursor(t, message), state);
      }
      case 'verse': {
        const { surah, ayah, confidence } = message;
        log('listener-verse', { surah, ayah, confidence });
        const matched = [...state.matched.slice(1 - MATCHED_MAX), { surah, ayah, confidence }];
        const isFirst = state.surah === 0;
        return { patch: { matched, ...(isFirst && this.patchFor({ surah, ayah, word: 0 }, state)) } };
      }
      case 'phonemes': {
        const { text } = message;
        // A shorter text is a new one.
        const fresh = text.slice(text.length < this.transcriptLength ? 0 : this.transcriptLength);
        this.transcriptLength = text.length;
        return withTwins({ transcript: text }, this.twins.phonemes(t, fresh), state);
      }
      case 'flag':
        return NO_CHANGE;
    }
  }

  /** What changes in the state when the reciter is at this place. */
  patchFor({ surah, ayah, word }: WordPlace, state: ListenerState): Patch {
    if (surah === state.surah && ayah === state.ayah) return { wordIndex: word };
    const words = this.book.words(surah, ayah);
    const ayahWords = words?.map(({ text }) => text) ?? [];
    return { surah, ayah, wordIndex: word, ayahWords, ...(words && { totalWords: words.length }) };
  }

  /** False right after a slide, when the recogniser still finds places in the surah that the reciter has left. */
  private isAccepted({ type, t }: RecitationMessage, { surah, ayah, word }: WordPlace): boolean {
    const accepted = this.twins.accepts(t, surah);
    log(`listener-${type}${accepted ? '' : '-held'}`, { surah, ayah, word });
    return accepted;
  }

  private placeFound(t: number, place: WordPlace, state: ListenerState, patch: Patch): Step {
    this.twins.settle(t);
    return withTwins({ ...patch, ...this.patchFor(place, state) }, this.twins.cursor(t, place), state);
  }
}

function withTwins(patch: Patch, events: readonly TwinEvent[], { twinWatches }: ListenerState): Step {
  for (const event of events) log(`listener-${event.type}`, event);
  const isWatching = events.some(({ type }) => type === 'twin-watch');
  return {
    patch: isWatching ? { ...patch, twinWatches: twinWatches + 1 } : patch,
    jump: events.find((event) => event.type === 'twin-jump'),
  };
}
