import { expect, test } from 'vitest';
import { defaultSettings } from '@/core/document/document';
import { withAdhanSound } from '@/core/document/updaters';
import { withDeviceFields, withoutDeviceFields } from './device-fields';

const usual = defaultSettings();

test('a device keeps its own fields', () => {
  const mine = { ...withAdhanSound(usual, 'all', 'silent'), followClosed: true, hijriAdjustDays: 1 };
  const theirs = { ...usual, school: 'maliki' as const };
  expect(withDeviceFields(theirs, mine)).toEqual({ ...mine, hijriAdjustDays: 0, school: 'maliki' });
  expect(withoutDeviceFields(mine)).toEqual({ ...usual, hijriAdjustDays: 1 });
});
