import { normalizeArabic } from './arabic';

/** A piece that opens a word begins with this; alone it is a bare boundary. */
const BOUNDARY = '▁';

/** Reads text out of a model whose classes are pieces of words. */
export class TextCTCDecoder {
  readonly vocab: ReadonlyMap<number, string>;
  readonly blankId: number;

  constructor(vocab: Readonly<Record<string, string>>, blankId?: number) {
    this.vocab = new Map(Object.entries(vocab).map(([id, piece]) => [Number(id), piece]));
    this.blankId = blankId ?? Math.max(0, ...this.vocab.keys());
  }

  getBlankId() {
    return this.blankId;
  }

  decode(scores: ArrayLike<number>, frames: number, classes: number) {
    const tokenIds: number[] = [];
    let previous = -1;
    for (let frame = 0; frame < frames; frame++) {
      let best = 0;
      for (let c = 1; c < classes; c++)
        if (scores[frame * classes + c] > scores[frame * classes + best]) best = c;
      if (best !== previous && best !== this.blankId) tokenIds.push(best);
      previous = best;
    }
    const text = this.tokenIdsToText(tokenIds);
    return { text, rawPhonemes: text, tokenIds };
  }

  tokenIdsToText(ids: readonly number[]) {
    const pieces = this.tokenIdsToRawTokens(ids).filter((piece) => piece !== '<blank>');
    return normalizeArabic(pieces.join('').replaceAll(BOUNDARY, ' '));
  }

  tokenIdsToRawTokens(ids: readonly number[]) {
    const pieces = ids.filter((id) => id !== this.blankId).map((id) => this.vocab.get(id) ?? '');
    return pieces.filter((piece) => piece && piece !== '<unk>');
  }

  /** For each word how many pieces run up to its end. */
  tokenIdsToWordEnds(ids: readonly number[]) {
    const ends: number[] = [];
    const pieces = this.tokenIdsToRawTokens(ids);
    let inWord = false;
    for (const [at, piece] of pieces.entries()) {
      if (piece.startsWith(BOUNDARY) && inWord) ends.push(at);
      inWord = piece !== BOUNDARY;
    }
    return inWord ? [...ends, pieces.length] : ends;
  }
}
