// npm run sign: writes what a public pack server hands out, signed with the keys in ~/.velmo/keys.
//
//     npm run sign -- catalog FOLDER
//     npm run sign -- release FOLDER PACKAGE.apk VERSION CODE https://packs.example
//     npm run sign -- invite DAYS          (a code for somebody who may give recordings)
//
// FOLDER is the root of the pack server. The services beside the app sign their catalog by themselves.
import { execFileSync } from 'node:child_process';
import { copyFileSync, cpSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { makeReady } from './make.mjs';
import { Failed } from './step.mjs';

const PACKS = 'data/built/packs';

const [what, folder, ...facts] = process.argv.slice(2);
const make = { catalog, release, invite }[what];
if (!make || !folder || facts.length !== make.length) {
  throw new Failed(
    'npm run sign -- catalog FOLDER\nnpm run sign -- release FOLDER PACKAGE.apk VERSION CODE SERVER\nnpm run sign -- invite DAYS',
  );
}
await makeReady();
const { require } = await import('tsx/cjs/api');
await make(...facts);

async function catalog() {
  const { catalogOf, signedCatalog } = require('../services/catalog.ts', import.meta.url);
  const content = await catalogOf(PACKS);
  write('catalog/v1/quran.json', signedCatalog(content));
  for (const { data } of [...content.packs, ...content.layers])
    for (const { path } of Object.values(data)) cpSync(join(PACKS, path), join(folder, path));
}

function release(file, version, code, server) {
  const { signedRelease } = require('../services/release.ts', import.meta.url);
  const name = `velmo-${version}.apk`;
  const record = signedRelease(readFileSync(file), {
    version,
    versionCode: Number(code),
    sha: execFileSync('git', ['rev-parse', '--short', 'HEAD'], { encoding: 'utf8' }).trim(),
    url: `${server}/apk/${name}`,
    publishedAt: new Date().toISOString(),
  });
  write('apk/latest.json', record);
  copyFileSync(file, join(folder, 'apk', name));
}

function invite() {
  const { newInvite } = require('../services/contributions.ts', import.meta.url);
  console.log(newInvite(Number(folder)));
}

function write(path, document) {
  const file = join(folder, path);
  mkdirSync(join(file, '..'), { recursive: true });
  writeFileSync(file, JSON.stringify(document));
  console.log(file);
}
