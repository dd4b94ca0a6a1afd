/** A browser doesn't tell what it runs on, and the library that guesses it is larger than most screens. */
export const deviceFacts = (() => ({ model: 'browser', os: 'web' })) satisfies () => {
  model: string;
  os: string;
};
