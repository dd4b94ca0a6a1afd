import { afterEach, expect, test, vi } from 'vitest';

const phone = vi.hoisted(() => ({ isOpen: false, restarts: 0, opened: null as (() => void) | null }));

vi.mock('expo-localization', () => ({}));
vi.mock('expo', () => ({
  requireOptionalNativeModule: () => null,
  reloadAppAsync: async () => {
    phone.restarts += 1;
  },
}));
vi.mock('./app-state', () => ({
  isInForeground: () => phone.isOpen,
  onForeground: (notify: (active: boolean) => void) => {
    phone.opened = () => notify(true);
    return () => {};
  },
}));

afterEach(() => vi.restoreAllMocks());

test('an app that learns of another time zone while only a widget runs it restarts when it is opened', async () => {
  const { resetDateZone } = await vi.importActual<typeof import('./device-clock')>('./device-clock.ts');
  vi.spyOn(Date.prototype, 'getTimezoneOffset').mockReturnValue(123); // of the zone that the phone has left
  resetDateZone();
  await vi.waitFor(() => expect(phone.opened).not.toBeNull());
  phone.isOpen = true;
  phone.opened?.();
  await vi.waitFor(() => expect(phone.restarts).toBe(1));
});
