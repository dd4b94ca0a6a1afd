import { expect, test, vi } from 'vitest';
import { openStoredDocument } from './stored-document';

type Fasts = { fasts: number };
const oneMore = ({ fasts }: Fasts) => ({ fasts: fasts + 1 });

test('a change is seen only once it is saved, and the next one builds on it', () => {
  let refuses = false;
  const save = vi.fn((_: Fasts) => !refuses);
  const notify = vi.fn();
  const kept = openStoredDocument({ load: () => ({ fasts: 1 }), blank: () => ({ fasts: 0 }), save });
  kept.subscribe(notify);

  expect(kept.update((now) => now)).toBe(true);
  expect(save).not.toHaveBeenCalled();

  expect([kept.update(oneMore), kept.update(oneMore)]).toEqual([true, true]);
  expect(kept.read()).toEqual({ fasts: 3 });

  refuses = true;
  expect(kept.update(oneMore)).toBe(false);
  expect(kept.read()).toEqual({ fasts: 3 });
  expect(notify).toHaveBeenCalledTimes(2);
});

test('a document that could not be read is not overwritten: the first change reads it again', () => {
  let stored: Fasts | undefined;
  const save = vi.fn(() => true);
  const kept = openStoredDocument({ load: () => stored, blank: () => ({ fasts: 0 }), save });
  expect(kept.read()).toEqual({ fasts: 0 });
  expect(kept.update(oneMore)).toBe(false);
  expect(save).not.toHaveBeenCalled();

  stored = { fasts: 29 };
  expect(kept.update(oneMore)).toBe(true);
  expect(kept.read()).toEqual({ fasts: 30 });
});

test('what another tab has saved is never undone', () => {
  const texts: { stored: string } = { stored: '{"fasts":1}' };
  const tab = () =>
    openStoredDocument<Fasts>({
      load: () => JSON.parse(texts.stored),
      blank: () => ({ fasts: 0 }),
      text: () => texts.stored,
      save: (next) => {
        texts.stored = JSON.stringify(next);
        return true;
      },
    });
  const [one, other] = [tab(), tab()];
  one.update(oneMore);
  other.update(oneMore);
  expect(other.read()).toEqual({ fasts: 3 });
  expect(one.refresh()).toBe(true);
  expect(one.read()).toEqual({ fasts: 3 });
});
