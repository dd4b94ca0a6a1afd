import { expect, test, vi } from 'vitest';

const phone = vi.hoisted(() => ({ granted: false, questions: 0 }));

vi.mock('expo-audio', () => ({
  getRecordingPermissionsAsync: async () => ({ granted: phone.granted }),
  requestRecordingPermissionsAsync: async () => {
    phone.questions += 1;
    phone.granted = true;
    return { granted: true };
  },
}));

test('the phone asks for the microphone only until it is allowed', async () => {
  const { microphone } = await vi.importActual<typeof import('./microphone')>('./microphone.ts');
  expect([await microphone.ask(), await microphone.ask()]).toEqual([true, true]);
  expect(phone.questions).toBe(1);
});
