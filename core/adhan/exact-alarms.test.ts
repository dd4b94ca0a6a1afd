import { expect, test } from 'vitest';
import { defaultSettings } from '@/core/document/document';
import { perPrayer } from '@/core/prayer/terms';
import { createI18n } from '@/core/text/i18n';
import { adhanStatusCard, shouldAskForExactAlarms } from './exact-alarms';

const settings = { ...defaultSettings(), setupComplete: true };
const silent = { ...settings, adhan: { ...settings.adhan, enabled: perPrayer(() => false) } };
const state = { exactAllowed: false, asked: false, notificationsOn: true };

test('exact alarms are asked for once, and only by those who hear the adhan', () => {
  expect(shouldAskForExactAlarms(settings, state)).toBe(true);
  expect(shouldAskForExactAlarms(silent, state)).toBe(false);
  expect(shouldAskForExactAlarms({ ...settings, setupComplete: false }, state)).toBe(false);
  for (const change of [{ exactAllowed: true }, { asked: true }, { notificationsOn: false }]) {
    expect(shouldAskForExactAlarms(settings, { ...state, ...change })).toBe(false);
  }
});

test.each([
  [true, true, null],
  [null, true, null],
  [null, false, { kind: 'exact', action: 'exact' }],
  [false, true, { kind: 'notifications', action: 'settings', detail: expect.stringMatching(/can come\.$/) }],
  [false, false, { kind: 'notifications', detail: expect.stringMatching(/can come\. Exact .* late\.$/) }],
])('notifications %s, exact alarms %s: %o', (notificationsOn, exactOn, card) => {
  const status = { setupComplete: true, notificationsOn, exactOn, canAskAgain: false };
  const found = adhanStatusCard(status, createI18n());
  if (card) expect(found).toMatchObject(card);
  else expect(found).toBeNull();
  expect(adhanStatusCard({ ...status, setupComplete: false }, createI18n())).toBeNull();
});
