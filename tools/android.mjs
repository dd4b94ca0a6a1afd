// npm run android: builds the app, and starts it on the connected phone or emulator.
import { existsSync } from 'node:fs';
import { homedir } from 'node:os';
import { join } from 'node:path';
import { makeReady } from './make.mjs';
import { load } from './services.mjs';
import { Failed, run } from './step.mjs';

const { ANDROID_HOME, ANDROID_SDK_ROOT, EXPO_PUBLIC_SERVICES } = process.env;
const usual = ['Android/Sdk', 'Library/Android/sdk', 'AppData/Local/Android/Sdk'].map((place) =>
  join(homedir(), place),
);
const sdk = [ANDROID_HOME, ANDROID_SDK_ROOT, ...usual].find((place) => place && existsSync(place));
if (!sdk)
  throw new Failed(
    'This needs the Android SDK: install Android Studio, or name the folder with ANDROID_HOME=',
  );

await makeReady();
const { startServer } = await load('server.ts');
const { address } = await startServer();
const port = new URL(address).port;
// Forwards the phone's "localhost" to the services on this machine.
await run(`"${join(sdk, 'platform-tools/adb')}" reverse tcp:${port} tcp:${port}`);
const { code } = await run('npx expo run:android', {
  ANDROID_HOME: sdk,
  EXPO_PUBLIC_SERVICES: EXPO_PUBLIC_SERVICES ?? address,
});
process.exit(code);
