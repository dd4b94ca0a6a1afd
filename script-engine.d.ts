// What the phone's script engine has beyond the `lib` of tsconfig.json.

interface NewerArray<T> {
  findLast<S extends T>(test: (value: T, index: number, all: readonly T[]) => value is S): S | undefined;
  findLast(test: (value: T, index: number, all: readonly T[]) => unknown): T | undefined;
  findLastIndex(test: (value: T, index: number, all: readonly T[]) => unknown): number;
  toReversed(): T[];
  toSpliced(start: number, removed?: number, ...added: T[]): T[];
  with(index: number, value: T): T[];
}

interface Array<T> extends NewerArray<T> {}
interface ReadonlyArray<T> extends NewerArray<T> {}
