/** Rounds as Python does: by the exact value, and a tie to the even digit. */
export function pyRound(value: number, digits: number): number {
  if (!Number.isFinite(value)) return value;
  const exact = Math.abs(value).toFixed(30);
  const kept = exact.indexOf('.') + 1 + digits;
  const tie = /^50*$/.test(exact.slice(kept));
  const cut = Number(exact.slice(0, kept).replace('.', ''));
  const rounded = tie ? (cut + (cut % 2)) / 10 ** digits : Number(Math.abs(value).toFixed(digits));
  return value < 0 ? -rounded : rounded;
}
