import type { WordRange } from '../following/tracker';
import type { WordVerdict } from '../judging/verdict';
import type { AyahPlace, WordPlace } from '../quran/places';

/** The passage that the reciter is expected to recite. */
export type ExpectedWindow = AyahPlace & WordRange;

/** Where the reciter is, and how their words were judged. */
export type EngineEvent =
  | (WordPlace & { readonly type: 'located'; readonly replayed: number })
  | { readonly type: 'relocated'; readonly from: AyahPlace; readonly to: WordPlace }
  | (WordPlace & { readonly type: 'cursor'; readonly wordIndex: number })
  | { readonly type: 'verdicts'; readonly changes: readonly WordVerdict[] }
  | { readonly type: 'lost' }
  | { readonly type: 'idle'; readonly reason: 'lost' | 'silent' }
  | { readonly type: 'completed'; readonly surah: number }
  | { readonly type: 'locateFailed' };
