import { accessSync, constants } from 'node:fs';
import { delimiter, join } from 'node:path';
import { Failed, step } from './step.mjs';

const NAMES = [
  'chromium-headless-shell',
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
];
const APPS = [
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
];

/** The path of the browser for the tests: CHROMIUM, else an installed one, else undefined. */
export const findChromium = () =>
  process.env.CHROMIUM || [...NAMES.map(onPath), ...APPS].find((file) => canRun(file));

/** Installs Debian's browser if there is none and the user has the permission. */
export async function needChromium() {
  if (findChromium()) return;
  if (!onPath('apt-get') || process.getuid?.() !== 0)
    throw new Failed(
      'The browser tests need Chromium or Chrome: install it, or name it with CHROMIUM=/path/to/chromium',
    );
  await step(
    'Installing Chromium',
    'apt-get update && apt-get install --yes --no-install-recommends chromium-headless-shell',
  );
}

function onPath(name) {
  const folders = (process.env.PATH ?? '').split(delimiter);
  return folders.map((folder) => join(folder, name)).find(canRun);
}

function canRun(file) {
  try {
    accessSync(file, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}
