import { execFileSync } from 'node:child_process';
import { cpSync, existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { releasePayload } from '@/core/content/release';
import { isSigned, keyFile, publicHalf } from '../tools/keys.mjs';
import { readCatalog, signedCatalog } from './catalog';
import { newInvite } from './contributions';
import { signedRelease } from './release';

// What `npm run sign` does. Returns the reason if it can't. Writes last what apps read first: they may ask
// meanwhile, and must find the files that it names.

const PACKS = 'data/built/packs';
const CATALOG = 'catalog/v1/quran.json';
const RELEASE = 'apk/latest.json';

export async function catalog(folder: string) {
  const last = read(folder, CATALOG);
  if (last && !isSigned('catalog', last.payload, last.signature, 'ieee-p1363'))
    return otherKey(folder, CATALOG);
  if (!last) console.log(firstOf('catalog'));
  const content = await readCatalog(PACKS);
  for (const { data } of [...content.packs, ...content.layers])
    for (const { path } of Object.values(data)) cpSync(join(PACKS, path), join(folder, path));
  write(folder, CATALOG, signedCatalog(content));
}

export function release(folder: string, file: string, server: string) {
  if (!existsSync(file)) return `There is no package ${file}`;
  const content = readFileSync(file);
  // The package contains the app's scripts uncompressed, and with them the key and the server's address. Without a new
  // prebuild Gradle would keep the scripts, since it doesn't notice that these have changed.
  if (!content.includes(publicHalf('release')))
    return `${file} was built with another key than ${keyFile('release')}
Once installed, it would refuse your next release. Run \`npm run data\` with this key, then \`npx expo prebuild\`, and build it again.`;
  const address = server.replace(/\/+$/, '');
  if (!/^https?:/.test(address) || !content.includes(address))
    return `${file} was built for another server than ${address}
Once installed, it would never find your next release. Name the address that was its EXPO_PUBLIC_SERVICES,
or run \`npx expo prebuild\` and build it again with this one.`;
  const { version, android } = JSON.parse(readFileSync('app.json', 'utf8')).expo;
  // Gradle writes this file beside each package.
  const built = read(dirname(file), 'output-metadata.json')?.elements[0].versionCode ?? android.versionCode;
  if (built !== android.versionCode)
    return `${file} has the versionCode ${built}, and app.json ${android.versionCode}
Apps would install it, and offer it again. Run \`npx expo prebuild\`, and build it again.`;
  const last = read(folder, RELEASE);
  if (last && !isSigned('release', releasePayload(last), last.signature, 'der'))
    return otherKey(folder, RELEASE);
  if (!last) console.log(firstOf('release'));
  const name = `velmo-${version}.apk`;
  const record = signedRelease(content, {
    version,
    versionCode: android.versionCode,
    sha: execFileSync('git', ['rev-parse', '--short', 'HEAD'], { encoding: 'utf8' }).trim(),
    url: `${address}/apk/${name}`,
    publishedAt: new Date().toISOString(),
  });
  cpSync(file, join(folder, 'apk', name));
  write(folder, RELEASE, record);
}

export const invite = (days: string) => console.log(newInvite(Number(days)));

const otherKey = (folder: string, path: string) =>
  `${join(folder, path)} was signed with another key: apps that took it would refuse what you sign.
Name the folder of that key with VELMO_KEYS.`;

const firstOf = (key: string) =>
  `The first ${key} here. Only apps that were built with this key take it: ${keyFile(key)}`;

function read(folder: string, path: string) {
  const file = join(folder, path);
  return existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : undefined;
}

function write(folder: string, path: string, document: object) {
  const file = join(folder, path);
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, JSON.stringify(document));
  console.log(file);
}
