/** Lets a slow phone handle taps between two long calculations. */
export const rest = (): Promise<void> => new Promise((done) => setTimeout(done));
