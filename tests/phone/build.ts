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

/** The pictures of the build, by the names that Android gives them (`getAndroidResourceIdentifier` of React Native). */
export function readPictures(): Map<string, string> {
  const found = [...readCode().matchAll(/registerAsset\((\{[^}]*\})\)/g)].map(([, text]) => JSON.parse(text));
  return new Map(
    found.map(({ httpServerLocation, name, fileHashes }) => {
      const path = `${httpServerLocation}/${name}`.slice(1).toLowerCase().replaceAll('/', '_');
      const resource = path.replace(/[^a-z0-9_]/g, '').replace(/^(assets|assetsunstable_path)_/, '');
      return [resource, addressOf(fileHashes[fileHashes.length - 1])];
    }),
  );
}
