// Gradle calls this to bundle the app's scripts (tools/with-licences.cjs). Runs Expo's own command, and then writes the
// licence texts of all packages beside the bundle, so that the app's package has them as assets/notices.txt.
import { spawnSync } from 'node:child_process';
import { readFileSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { dirname, join } from 'node:path';
import { licences } from './licences.mjs';

const { resolve } = createRequire(import.meta.url);
const expo = resolve('@expo/cli', { paths: [dirname(resolve('expo/package.json'))] });
const words = process.argv.slice(2);
const { status } = spawnSync(process.execPath, [expo, ...words], { stdio: 'inherit' });
if (status !== 0) process.exit(1);

const after = (word) => words[words.indexOf(word) + 1];
const { sources } = JSON.parse(readFileSync(after('--sourcemap-output'), 'utf8'));
// Their paths begin with a slash, which stands for this folder.
writeFileSync(
  join(dirname(after('--bundle-output')), 'notices.txt'),
  licences(sources.map((file) => `.${file}`)),
);
