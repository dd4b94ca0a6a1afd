export const randomBytes = ((count) => crypto.getRandomValues(new Uint8Array(count))) satisfies (
  count: number,
) => Uint8Array;
