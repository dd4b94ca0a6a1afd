/** Cuts a text to at most `max` characters, but never through the middle of an emoji. */
export function truncate(text: string, max: number): string {
  return text.slice(0, max).replace(/[\uD800-\uDBFF]$/, '');
}

export function truncateTrimmed(text: string, max: number): string {
  return truncate(text.trim(), max).trimEnd();
}

/** Cuts a name after a whole word, and drops a sign such as "&" that led to the next one. */
export function truncateName(name: string, max: number): string {
  const trimmed = name.trim();
  if (trimmed.length <= max) return trimmed;
  const words = trimmed
    .slice(0, max + 1)
    .replace(/^(.*?[^\s\p{Pd}\p{Ps}&,/])[\s\p{Pd}\p{Ps}&,/]*\s\S*$/u, '$1');
  return truncateTrimmed(words, max);
}
