import { beforeEach, expect, test } from 'vitest';
import { createI18n } from '@/core/text/i18n';
import type { ReleaseRecord } from './release';
import { updateLines, updateValue } from './update-view';
import { AppUpdates, type UpdatePorts } from './updates';

const HOUR = 3_600_000;
const release = { version: '1.2.0', versionCode: 12, bytes: 50 * 1024 * 1024 } as ReleaseRecord;
const i18n = createI18n();

let latest: ReleaseRecord | null;
let now: number;
let steps: string[];
let ends: Awaited<ReturnType<UpdatePorts['download']>>[];
let updates: AppUpdates;

beforeEach(() => {
  [latest, now, steps, ends] = [release, 0, [], ['done']];
  updates = new AppUpdates({
    installed: 11,
    latest: async () => {
      steps.push('ask');
      return latest;
    },
    isDownloaded: () => false,
    download: async (_, notify) => {
      notify(5 * 1024 * 1024);
      steps.push(told());
      return ends.shift() ?? 'again';
    },
    inspect: async () => null,
    install: async () => void steps.push(told()),
    removeDownloads: () => steps.push('clear'),
    wait: async (ms) => void steps.push(`wait ${ms}`),
    now: () => now,
    log: () => {},
  });
});

const told = () => updateValue(updates.read(), '1.1.0', i18n);

test('every state says what is true', async () => {
  expect(told()).toBe('Not checked yet');
  latest = null;
  const checked = updates.check();
  expect(told()).toBe('Checking…');
  await checked;
  expect([told(), updateLines(updates.read(), i18n)]).toEqual([
    'The update server could not be reached',
    null,
  ]);
  latest = { ...release, versionCode: 11 };
  await updates.onTap();
  expect([told(), steps.at(-1)]).toEqual(['Up to date · 1.1.0', 'clear']);
  latest = release;
  await updates.onTap();
  latest = null; // a later failure doesn't take back what was found
  await updates.check();
  expect(updateLines(updates.read(), i18n)).toEqual({
    title: 'Velmo 1.2.0 is available',
    detail: '50 MB · tap to download and install',
  });
  steps = [];
  await updates.onTap();
  expect(steps).toEqual(['Downloading Velmo 1.2.0', 'Velmo 1.2.0 is downloaded']);
});

test('a broken download is tried six times, and again with the next tap', async () => {
  await updates.check();
  steps = [];
  ends = [];
  await updates.install();
  expect(steps.filter((step) => step.startsWith('wait'))).toEqual(
    [1500, 3000, 5000, 8000, 12_000].map((ms) => `wait ${ms}`),
  );
  expect(updateLines(updates.read(), i18n)).toEqual({
    title: 'The update could not be downloaded',
    detail: 'Tap to try again',
  });
  ends = ['again', 'done'];
  await updates.onTap();
  expect(updates.read().status).toBe('ready');
});

test('by itself it asks every six hours, and never twice at once', async () => {
  await Promise.all([updates.checkIfDue(), updates.check(), updates.install()]);
  now += 6 * HOUR - 1;
  await updates.checkIfDue();
  expect(steps).toEqual(['ask']);
  now += 1;
  await updates.checkIfDue();
  expect(steps).toEqual(['ask', 'ask']);
});
