import { defineConfig } from '@playwright/test';
import { findChromium } from './tools/chromium.mjs';

export default defineConfig({
  testDir: 'tests',
  fullyParallel: true,
  workers: '50%',
  retries: process.env.CI ? 2 : 0,
  timeout: 60_000, // drags take their real time, also on a busy machine
  expect: { timeout: 10_000 },
  reporter: [['list'], ['json', { outputFile: 'test-results/browser.json' }]],
  use: {
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    locale: 'en-US',
    timezoneId: 'Europe/London',
    launchOptions: {
      executablePath: findChromium(),
      // Where the network is closed, the browser's own errands are refused many at a time and slow it down.
      args: [
        '--disable-quic',
        '--disable-sync',
        '--disable-component-update',
        '--disable-background-networking',
        // Another name of this machine, for tests/without-https.spec.ts.
        '--host-resolver-rules=MAP velmo.test 127.0.0.1',
      ],
    },
  },
});
