import { describe, expect, test } from 'vitest';
import { defaultSettings } from '@/core/document/document';
import { createI18n } from '@/core/text/i18n';
import {
  type FirstRunAsk,
  firstRunAdhanView,
  firstRunStart,
  firstRunTimesView,
  needsFirstRun,
  stepAfterPlace,
  stepBefore,
  withAsrAnswer,
} from './first-run';

const i18n = createI18n();
const now = new Date('2026-03-10T18:00Z');
const fresh = defaultSettings();
const placed = { ...fresh, setupComplete: true };
const allowed: FirstRunAsk = { notifications: 'granted', exact: true };
const inexact: FirstRunAsk = { notifications: 'granted', exact: false };
const unasked: FirstRunAsk = { notifications: 'ask', exact: true };

describe('the steps', () => {
  test('begin where the user left off', () => {
    expect(firstRunStart(fresh, allowed)).toBe('welcome');
    expect(firstRunStart(placed, unasked)).toBe('adhan');
    expect(firstRunStart(placed, allowed)).toBe('times');
    const done = withAsrAnswer(placed, 'standard');
    expect(firstRunStart(done, unasked)).toBeNull();
    expect([fresh, placed, done].map(needsFirstRun)).toEqual([true, true, false]);
  });

  test.each([
    [allowed, ['place', 'welcome']],
    [inexact, ['adhan', 'place', 'welcome']],
    [unasked, ['adhan', 'place', 'welcome']],
  ])('leave out the adhan where all is allowed: %o', (ask, back) => {
    const seen = [];
    for (let step = stepBefore('times', ask); step; step = stepBefore(step, ask)) seen.push(step);
    expect(seen).toEqual(back);
    expect(stepAfterPlace(ask)).toBe(back.includes('adhan') ? 'adhan' : 'times');
  });
});

test('the adhan step shows today’s prayers, and asks for what the phone still withholds', () => {
  const view = firstRunAdhanView(now, placed, i18n, unasked);
  expect(view.lead).toBe('In Chicago, Illinois, today:');
  const location = { label: 'Karachi, Sindh', lat: 24.86, lng: 67.01, zone: 'Asia/Karachi' };
  const abroad = { ...placed, location };
  expect(firstRunAdhanView(now, abroad, i18n, unasked).lead).toBe(
    'In Karachi, Sindh, today, on this phone’s clock:',
  );
  expect(firstRunTimesView(now, abroad, i18n).place.value).toBe('Karachi, Sindh · on this phone’s clock');
  expect(view.times.map(({ name, time }) => (time ? name : `${name} pending`))).toEqual([
    'Fajr',
    'Dhuhr',
    'Asr pending',
    'Maghrib',
    'Isha',
  ]);
  expect(view.asrNote).not.toBe('');
  expect(firstRunAdhanView(now, withAsrAnswer(placed, 'hanafi'), i18n, unasked).asrNote).toBe('');

  const bodies = (['granted', 'ask', 'denied'] as const).flatMap((notifications) =>
    [true, false].map((exact) => firstRunAdhanView(now, placed, i18n, { notifications, exact }).body),
  );
  expect(new Set(bodies).size).toBe(5); // refused notifications are the first thing to mend
  expect(firstRunAdhanView(now, placed, i18n, { notifications: 'denied', exact: true }).turnOn).toBe(
    'Open settings',
  );
});

test('the last step waits until the user has said when asr begins', () => {
  const open = firstRunTimesView(now, placed, i18n);
  expect(open.asr.rows.map(({ selected }) => selected)).toEqual([false, false]);
  expect(open.done).toEqual({ label: 'Choose one to go on', enabled: false });
  const [fajr, , , , isha] = firstRunAdhanView(now, placed, i18n, unasked).times;
  expect(open.method).toMatchObject({
    name: 'Muslim World League',
    times: `Fajr ${fajr.time} · Isha ${isha.time}`,
  });

  const answered = firstRunTimesView(now, withAsrAnswer(placed, 'hanafi'), i18n);
  expect(answered.asr.rows.map(({ selected }) => selected)).toEqual([false, true]);
  expect(answered.done).toEqual({ label: 'Done', enabled: true });
  expect(withAsrAnswer({ ...placed, school: 'maliki' }, 'standard').school).toBe('maliki');
});
