import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';

const FOLDER = 'node_modules/.cache/phone-app';

/** The code of the app's Android build. */
export function readCode() {
  const folder = join(FOLDER, '_expo/static/js/android');
  if (!existsSync(folder)) throw new Error('The app for the phone is not built yet: npm run build -- phone');
  return readFileSync(join(folder, readdirSync(folder)[0]), 'utf8');
}

/** The address of a file of the build. */
export const addressOf = (hash: string) => pathToFileURL(join(FOLDER, 'assets', hash)).href;
