// npm run sign: writes signed files for a public pack server, with the keys in ~/.velmo/keys.
//
//     npm run sign -- catalog FOLDER
//     npm run sign -- release FOLDER PACKAGE.apk https://packs.example
//     npm run sign -- invite DAYS          (prints a code that allows contributing recordings)
//
// FOLDER is the root of the pack server. The services of `npm start` sign their catalog by themselves.
// A release has the `version` and the `versionCode` of app.json. Raise both and run `npx expo prebuild` before you
// build its package: installed apps take an update only when its `versionCode` is greater than their own.
import { execFileSync } from 'node:child_process';
import { copyFileSync, cpSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { makeReady } from './make.mjs';
import { load } from './services.mjs';
import { Failed } from './step.mjs';

const PACKS = 'data/built/packs';

const [what, folder, ...facts] = process.argv.slice(2);
const make = { catalog, release, invite }[what];
if (!make || !folder || facts.length !== make.length) {
  throw new Failed(
    'npm run sign -- catalog FOLDER\nnpm run sign -- release FOLDER PACKAGE.apk SERVER\nnpm run sign -- invite DAYS',
  );
}
await makeReady();
await make(...facts);

async function catalog() {
  const { catalogOf, signedCatalog } = await load('catalog.ts');
  const content = await catalogOf(PACKS);
  write('catalog/v1/quran.json', signedCatalog(content));
  for (const { data } of [...content.packs, ...content.layers])
    for (const { path } of Object.values(data)) cpSync(join(PACKS, path), join(folder, path));
}

async function release(file, server) {
  const { signedRelease } = await load('release.ts');
  const { version, android } = JSON.parse(readFileSync('app.json', 'utf8')).expo;
  const name = `velmo-${version}.apk`;
  const record = signedRelease(readFileSync(file), {
    version,
    versionCode: android.versionCode,
    sha: execFileSync('git', ['rev-parse', '--short', 'HEAD'], { encoding: 'utf8' }).trim(),
    url: `${server}/apk/${name}`,
    publishedAt: new Date().toISOString(),
  });
  write('apk/latest.json', record);
  copyFileSync(file, join(folder, 'apk', name));
}

async function invite() {
  const { newInvite } = await load('contributions.ts');
  console.log(newInvite(Number(folder)));
}

function write(path, document) {
  const file = join(folder, path);
  mkdirSync(join(file, '..'), { recursive: true });
  writeFileSync(file, JSON.stringify(document));
  console.log(file);
}
