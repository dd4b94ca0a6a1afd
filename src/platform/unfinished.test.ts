import { expect, test } from 'vitest';
import { allFinished, finishFirst } from './unfinished';

test('the app begins anew once all work is done, also what began or failed meanwhile', async () => {
  const done: string[] = [];
  const work = async (name: string, steps: number) => {
    for (let step = 0; step < steps; step += 1) await null;
    done.push(name);
  };
  const anew = allFinished().then(() => done.push('anew'));
  const moved = finishFirst(work('place', 20)).then(() => finishFirst(work('notice', 20)));
  const failed = finishFirst(Promise.reject(new Error('no network')));
  await expect(failed).rejects.toThrow('no network');
  await Promise.all([anew, moved]);
  expect(done).toEqual(['place', 'notice', 'anew']);
});
