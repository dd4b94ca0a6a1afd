/**
 * `next`, but whatever in it equals its counterpart in `before` is that very one, down to the smallest record.
 * So `memo` components that are given a part of a record are drawn anew only when that part has changed.
 */
export function keepSame<Value>(before: unknown, next: Value): Value {
  if (Object.is(before, next) || !isRecord(before) || !isRecord(next)) return next;
  if (next instanceof Date)
    return Number(before) === Number(next) && before instanceof Date ? (before as Value) : next;
  if (Object.getPrototypeOf(before) !== Object.getPrototypeOf(next)) return next;
  const names = Object.keys(next);
  let same = names.length === Object.keys(before).length;
  const kept = (Array.isArray(next) ? [] : {}) as Record<string, unknown>;
  for (const name of names) {
    kept[name] = keepSame(before[name], next[name]);
    same &&= name in before && Object.is(kept[name], before[name]);
  }
  return (same ? before : kept) as Value;
}

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null;
