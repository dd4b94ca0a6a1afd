import { SHORT_VOWELS } from './tokens';

/** Probabilities of a sound with fatha, with damma and with kasra. */
type VowelChances = readonly [number, number, number];

/** One sound that was heard. */
export type CtcToken = {
  readonly sym: string;
  /** The output frame at which it began, counted from the decoder's last reset. */
  readonly frame: number;
  /** How far the sound was ahead of the next likely one, from 0 to 1. */
  readonly margin: number;
  readonly vowels?: VowelChances;
};

/** One character of a heard sound: what is searched, followed and judged. */
export type HeardChar = {
  readonly ch: string;
  readonly frame: number;
  readonly margin: number;
  readonly vowels?: VowelChances;
};

/** The frames in a row that name one sound; its figures come from the surest of them. */
type Run = { id: number; frame: number; best: number; second: number; vowels?: VowelChances };

/** Takes the likeliest sound of each frame. Its frame count is the clock of the whole recogniser. */
export class GreedyCtcDecoder {
  private frameIndex = 0;
  private previousBest: number;
  private run: Run | null = null;
  private readonly siblings: (readonly number[] | null)[];

  constructor(
    private readonly symbols: readonly string[],
    private readonly blank: number,
  ) {
    this.previousBest = blank;
    this.siblings = symbols.map((symbol) => {
      if (!SHORT_VOWELS.some((vowel) => symbol.endsWith(vowel))) return null;
      return SHORT_VOWELS.map((vowel) => symbols.indexOf(symbol.slice(0, -1) + vowel));
    });
  }

  get framesDecoded() {
    return this.frameIndex;
  }

  get pendingFrame() {
    return this.run?.frame ?? null;
  }

  /** Returns the sounds that end within these frames. */
  consume(logProbs: Float32Array, frames: number, classes: number): CtcToken[] {
    const tokens: CtcToken[] = [];
    for (let frame = 0; frame < frames; frame++) {
      const row = frame * classes;
      let id = 0;
      let best = logProbs[row];
      let second = -Infinity;
      for (let c = 1; c < classes; c++) {
        const value = logProbs[row + c];
        if (value > best) {
          second = best;
          best = value;
          id = c;
        } else if (value > second) second = value;
      }
      const siblings = id === this.blank ? null : this.siblings[id];
      const chance = (sibling: number) => (sibling < 0 ? 0 : Math.exp(logProbs[row + sibling]));
      const vowels = siblings ? (siblings.map(chance) as unknown as VowelChances) : undefined;
      this.step({ id, frame: this.frameIndex, best, second, vowels }, tokens);
    }
    return tokens;
  }

  /** Returns the last sound, at the end of the input. */
  flush(): CtcToken[] {
    const tokens = this.run ? [tokenOf(this.run, this.symbols)] : [];
    this.run = null;
    this.previousBest = this.blank;
    return tokens;
  }

  reset() {
    this.frameIndex = 0;
    this.run = null;
    this.previousBest = this.blank;
  }

  private step(now: Run, tokens: CtcToken[]) {
    const { run } = this;
    if (now.id === this.blank || now.id !== this.previousBest) {
      if (run) tokens.push(tokenOf(run, this.symbols));
      this.run = now.id === this.blank ? null : now;
    } else if (run && now.best > run.best) this.run = { ...now, frame: run.frame };
    this.previousBest = now.id;
    this.frameIndex++;
  }
}

function tokenOf({ id, frame, best, second, vowels }: Run, symbols: readonly string[]): CtcToken {
  const token = { sym: symbols[id] ?? '', frame, margin: Math.exp(best) - Math.exp(second) };
  return vowels ? { ...token, vowels } : token;
}

/** The characters of the tokens. The chances of the vowels belong to the last character, the vowel itself. */
export const expandTokens = (tokens: readonly CtcToken[]): HeardChar[] =>
  tokens.flatMap(({ sym, frame, margin, vowels }) =>
    Array.from(sym, (ch, i) =>
      vowels && i === sym.length - 1 ? { ch, frame, margin, vowels } : { ch, frame, margin },
    ),
  );
