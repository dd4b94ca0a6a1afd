/** A logged sound: its frame since the reset, and the seconds of sound so far. */
export type LoggedToken = { readonly sym: string; readonly frame: number; readonly t: number };

/** The sounds between two pauses. */
export type TokenSegment = {
  readonly text: string;
  readonly f0: number;
  readonly f1: number;
  readonly t: number;
};

const join = (one: TokenSegment, other: TokenSegment): TokenSegment => ({
  text: one.text + other.text,
  f0: one.f0,
  f1: other.f1,
  t: Math.max(one.t, other.t),
});

/** Cuts a recitation at its pauses. Joins segments that are too short with their neighbour. */
export function segmentTokens(tokens: readonly LoggedToken[], gap: number, minChars: number): TokenSegment[] {
  const segments: TokenSegment[] = [];
  for (const { sym, frame, t } of [...tokens].sort((one, other) => one.frame - other.frame)) {
    const token = { text: sym, f0: frame, f1: frame, t };
    const last = segments.at(-1);
    if (last && frame - last.f1 < gap) segments[segments.length - 1] = join(last, token);
    else segments.push(token);
  }
  const long: TokenSegment[] = [];
  for (const segment of segments) {
    const last = long.at(-1);
    if (last && segment.text.length < minChars) long[long.length - 1] = join(last, segment);
    else long.push(segment);
  }
  const [first, second, ...rest] = long;
  if (!second || first.text.length >= minChars) return long;
  return [{ ...join(first, second), t: second.t }, ...rest];
}
