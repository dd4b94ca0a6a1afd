import { expect, test } from 'vitest';
import type { CountdownNotice } from '@/src/platform/countdowns.types';
import { makeCountdownScheduler } from './countdown-scheduler';

const CHANNEL = { id: 'gentle', name: 'Reminders' };

const notice = (id: string, at: number): CountdownNotice => ({
  id,
  at,
  until: at + 30,
  title: id,
  body: '',
  counts: true,
});

test('the phone holds what is wanted, each armed once in a run, and what runs is left alone', async () => {
  const held = new Set(['moved', 'running']);
  const calls: string[] = [];
  const phone = {
    held: async () => [...held],
    arm: async ({ id }: CountdownNotice) => {
      calls.push(`arm ${id}`);
      if (id === 'refused' && calls.length < 4) throw new Error('refused');
      held.add(id);
    },
    cancel: async (id: string) => {
      calls.push(`cancel ${id}`);
      held.delete(id);
    },
  };
  const keep = makeCountdownScheduler(phone, () => 100);
  const wanted = [notice('running', 90), notice('next', 120), notice('refused', 150)];
  await expect(keep(wanted, CHANNEL)).rejects.toThrow('refused');
  await Promise.all([keep(wanted, CHANNEL), keep(wanted, CHANNEL)]);
  expect(calls).toEqual(['cancel moved', 'arm next', 'arm refused', 'arm refused']);
  await keep([], CHANNEL);
  expect([...held]).toEqual([]);
});
