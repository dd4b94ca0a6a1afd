import type { Device } from './device';
import type { Permissions } from './permissions';
import type { Screen } from './screen';

const READ_EVERY_MS = 100;

/**
 * The camera that reads codes. It tells of the same code with each picture that it reads, as long as it is on the screen
 * (`BarcodeAnalyzer.kt` of expo-camera).
 */
export function makeCamera({ clock }: Device, permissions: Permissions, screen: () => Screen) {
  const read = (code: string) => {
    if (!permissions.has('camera')) return;
    for (const view of screen().all())
      if (view.name === 'ViewManagerAdapter_ExpoCamera')
        screen().send(view, 'topBarcodeScanned', { type: 'qr', data: code, raw: code });
  };
  let lookAway = () => {};
  const expo = () => ({
    ExpoCamera: {
      viewEvents: ['onBarcodeScanned'],
      getCameraPermissionsAsync: () => permissions.read('camera'),
      requestCameraPermissionsAsync: () => permissions.ask('camera'),
    },
  });
  /** Holds the phone in front of a code, or of none. */
  const pointAt = (code: string | null) => {
    lookAway();
    lookAway = code === null ? () => {} : clock.every(READ_EVERY_MS, () => read(code));
  };
  return { expo, controls: { pointAt } };
}
