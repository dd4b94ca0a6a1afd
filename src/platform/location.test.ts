import { expect, test, vi } from 'vitest';
import { quietFix, requestFix } from '@/src/places/locate';

const phone = vi.hoisted(() => ({ dialogs: 0 }));

vi.mock('@/src/platform/location', () => vi.importActual('./location.ts'));
vi.mock('expo-task-manager', () => ({ isTaskRegisteredAsync: null }));
vi.mock('expo-location', () => {
  const granted = async () => ({ granted: true, canAskAgain: true, android: { accuracy: 'fine' } });
  return {
    Accuracy: {},
    stopGeofencingAsync: null,
    getForegroundPermissionsAsync: granted,
    requestForegroundPermissionsAsync: granted,
    getLastKnownPositionAsync: async () => null,
    getCurrentPositionAsync: async ({ mayShowUserSettingsDialog = true }) => {
      if (mayShowUserSettingsDialog) phone.dialogs += 1;
      throw new Error('The location is off');
    },
  };
});

test('a phone whose location is off asks to turn it on only after the user has asked for a position', async () => {
  expect(await quietFix()).toBeNull();
  expect(phone.dialogs).toBe(0);
  expect(await requestFix()).toBe('nofix');
  expect(phone.dialogs).toBe(1);
});
