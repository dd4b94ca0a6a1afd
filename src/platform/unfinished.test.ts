import { expect, test } from 'vitest';
import { finishBeforeRestart, whenAllFinished } from './unfinished';

test('the app begins anew once all work is done, also what began or failed meanwhile', async () => {
  const done: string[] = [];
  const work = async (name: string, steps: number) => {
    for (let step = 0; step < steps; step += 1) await null;
    done.push(name);
  };
  const anew = whenAllFinished().then(() => done.push('anew'));
  const moved = finishBeforeRestart(work('place', 20)).then(() => finishBeforeRestart(work('notice', 20)));
  const failed = finishBeforeRestart(Promise.reject(new Error('no network')));
  await expect(failed).rejects.toThrow('no network');
  await Promise.all([anew, moved]);
  expect(done).toEqual(['place', 'notice', 'anew']);
});
