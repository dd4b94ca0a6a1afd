// @vitest-environment jsdom
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';

const phone = vi.hoisted(() => ({ canAskAgain: true, openPhoneSettings: vi.fn() }));

vi.mock('./links', () => phone);
vi.mock('expo-camera', () => ({
  useCameraPermissions: () => {
    const refused = { granted: false, canAskAgain: phone.canAskAgain };
    return [refused, async () => refused];
  },
}));

test('once Android no longer asks about the camera, its button leads to the settings', async () => {
  const { CodeCamera } = await vi.importActual<typeof import('./code-camera')>('./code-camera.tsx');
  const camera = () => <CodeCamera why="" allow="Allow" textStyle={{}} linkStyle={{}} onCode={() => {}} />;
  const { rerender } = render(camera());
  fireEvent.click(screen.getByText('Allow'));
  await Promise.resolve();
  expect(phone.openPhoneSettings).not.toHaveBeenCalled();

  phone.canAskAgain = false;
  rerender(camera());
  fireEvent.click(screen.getByText('Allow'));
  await vi.waitFor(() => expect(phone.openPhoneSettings).toHaveBeenCalledOnce());
});
