/** Reads a number from the environment variables, which a phone doesn't have. */
export function fromEnvironment(name: string, otherwise: number) {
  const text = typeof process === 'undefined' ? undefined : process.env?.[name];
  const value = text?.trim() ? Number(text) : Number.NaN;
  return Number.isFinite(value) ? value : otherwise;
}
