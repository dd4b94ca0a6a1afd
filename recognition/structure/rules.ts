import type { QuranCorpus } from '../quran/corpus';
import type { AyahPlace, Passage } from '../quran/places';
import { ayahOrderCandidate, ayahOrderWindow } from './ayah-order';
import { EMPTY_INDEX, type StructuralIndexData } from './index-data';
import type { LoggedToken } from './segments';
import { type SimilarVerseCandidate, similarVerseCandidates } from './similar-verse';

/** Both structural rules, for one corpus and its index of similar ayahs. */
export class StructuralRules {
  constructor(
    private readonly corpus: QuranCorpus,
    private readonly index: StructuralIndexData = EMPTY_INDEX,
  ) {}

  ayahOrderWindow(expected: Passage | null, first: AyahPlace | undefined) {
    return ayahOrderWindow(this.corpus, expected, first);
  }

  ayahOrderCandidate(tokens: readonly LoggedToken[], window: readonly AyahPlace[]) {
    return ayahOrderCandidate(this.corpus, this.index, tokens, window);
  }

  similarVerseCandidates(
    tokens: readonly LoggedToken[],
    ayahs: readonly AyahPlace[],
    known: boolean,
    seconds: number,
    eligible?: (candidate: SimilarVerseCandidate) => boolean,
  ) {
    return similarVerseCandidates(this.corpus, this.index, tokens, ayahs, known, seconds, eligible);
  }
}
