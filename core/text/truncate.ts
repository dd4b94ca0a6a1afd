/** Cuts a text to at most `max` characters, but never through the middle of an emoji. */
export function cut(text: string, max: number): string {
  return text.slice(0, max).replace(/[\uD800-\uDBFF]$/, '');
}

export function cutTrimmed(text: string, max: number): string {
  return cut(text.trim(), max).trimEnd();
}

/** Cuts a name after a whole word, and drops a sign such as "&" that led to the next one. */
export function cutName(name: string, max: number): string {
  const trimmed = name.trim();
  if (trimmed.length <= max) return trimmed;
  const words = trimmed
    .slice(0, max + 1)
    .replace(/^(.*?[^\s\p{Pd}\p{Ps}&,/])[\s\p{Pd}\p{Ps}&,/]*\s\S*$/u, '$1');
  return cutTrimmed(words, max);
}
