import { expect, test } from 'vitest';
import { FocusKeeper } from './focus-keeper';

test('the focus is held while the recitation sounds, lent to a call, and not taken back from another app', async () => {
  let now = 0;
  let answer = 'granted';
  const did: string[] = [];
  const door = {
    request: () => {
      did.push('ask');
      return answer;
    },
    release: (ms: number) => void did.push(`release in ${ms}`),
  };
  const keeper = new FocusKeeper(
    door,
    (event) => did.push(event),
    () => now,
  );
  const since = async () => {
    await Promise.resolve();
    return did.splice(0);
  };

  expect([keeper.mayPlay(), keeper.mayPlay()]).toEqual([true, true]);
  keeper.status('playing');
  expect(await since()).toEqual(['ask']);

  keeper.change('loss-transient');
  keeper.status('paused');
  now = 1999;
  expect(keeper.mayPlay()).toBe(false);
  expect(did).toEqual(['interrupted']); // refused only once the player has begun
  keeper.status('paused');
  keeper.change('gain');
  expect(await since()).toEqual(['interrupted', 'back', 'release in 1000', 'denied']);

  keeper.status('playing');
  keeper.change('loss');
  now += 1500;
  expect(keeper.mayPlay()).toBe(false);
  now += 500;
  answer = 'denied';
  expect(keeper.mayPlay()).toBe(false);
  answer = '';
  expect(keeper.mayPlay()).toBe(true);
  expect(await since()).toEqual(['ask', 'lost', 'ask', 'ask', 'denied', 'denied']);
});
