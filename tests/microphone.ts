import type { Page } from '@playwright/test';
import { findChromium } from '@/tools/chromium.mjs';
import { expect } from './kit';

/** For `test.use`: a browser that hears a recording, over and over, whenever the app opens the microphone. */
export const hearing = (recording: string) => ({
  permissions: ['microphone'],
  launchOptions: {
    executablePath: findChromium(),
    args: [
      '--use-fake-device-for-media-stream',
      '--use-fake-ui-for-media-stream',
      `--use-file-for-fake-audio-capture=${recording}`,
    ],
  },
});

export async function getModel(page: Page) {
  await page.getByTestId('listening.model.get').click();
  await expect(page.getByTestId('listening.model')).toBeHidden({ timeout: 30_000 });
}
