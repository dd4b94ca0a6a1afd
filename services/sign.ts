import { execFileSync } from 'node:child_process';
import { copyFileSync, cpSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { readCatalog, signedCatalog } from './catalog';
import { newInvite } from './contributions';
import { signedRelease } from './release';

// What `npm run sign` does.

const PACKS = 'data/built/packs';

export async function catalog(folder: string) {
  const content = await readCatalog(PACKS);
  write(folder, 'catalog/v1/quran.json', signedCatalog(content));
  for (const { data } of [...content.packs, ...content.layers])
    for (const { path } of Object.values(data)) cpSync(join(PACKS, path), join(folder, path));
}

export function release(folder: string, file: string, server: string) {
  const { version, android } = JSON.parse(readFileSync('app.json', 'utf8')).expo;
  const name = `velmo-${version}.apk`;
  const record = signedRelease(readFileSync(file), {
    version,
    versionCode: android.versionCode,
    sha: execFileSync('git', ['rev-parse', '--short', 'HEAD'], { encoding: 'utf8' }).trim(),
    url: `${server.replace(/\/+$/, '')}/apk/${name}`,
    publishedAt: new Date().toISOString(),
  });
  write(folder, 'apk/latest.json', record);
  copyFileSync(file, join(folder, 'apk', name));
}

export const invite = (days: string) => console.log(newInvite(Number(days)));

function write(folder: string, path: string, document: object) {
  const file = join(folder, path);
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, JSON.stringify(document));
  console.log(file);
}
