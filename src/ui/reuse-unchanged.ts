type Fields = Record<string, unknown>;

/**
 * Returns `next`, but takes every equal part from `before`, at all depths. So `memo` components re-render only when
 * their part of the object has changed.
 */
export function reuseUnchanged<Value>(before: unknown, next: Value): Value {
  if (Object.is(before, next) || !isRecord(before) || !isRecord(next)) return next;
  if (next instanceof Date) return Number(before) === Number(next) ? (before as Value) : next;
  if (Object.getPrototypeOf(before) !== Object.getPrototypeOf(next)) return next;

  let kept: Fields = next;
  let same = true;
  for (const name in next) {
    const part = reuseUnchanged(before[name], next[name]);
    same &&= Object.is(part, before[name]) && name in before;
    if (Object.is(part, next[name])) continue;
    if (kept === next) kept = Array.isArray(next) ? ([...next] as unknown as Fields) : { ...next };
    kept[name] = part;
  }
  return (same && Object.keys(before).length === Object.keys(next).length ? before : kept) as Value;
}

const isRecord = (value: unknown): value is Fields => typeof value === 'object' && value !== null;
