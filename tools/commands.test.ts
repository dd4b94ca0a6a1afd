// @vitest-environment node
import { execFile } from 'node:child_process';
import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { delimiter, dirname, join } from 'node:path';
import { promisify } from 'node:util';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';

const folder = mkdtempSync(join(tmpdir(), 'commands-'));

/** Replace the programs that the commands call, and print their arguments. */
const PROGRAMS = {
  'bin/npx': `const { EXPO_PUBLIC_SERVICES: services } = process.env;
fetch(services + '/health').then(async (answer) => console.log('npx', ...process.argv.slice(2), await answer.text()));`,
  'bin/git': `console.log('1a2b3c4');`,
  'sdk/platform-tools/adb': `console.log('adb', process.argv[2]);`,
};

beforeAll(() => {
  for (const [name, script] of Object.entries(PROGRAMS)) {
    mkdirSync(dirname(join(folder, name)), { recursive: true });
    writeFileSync(join(folder, name), `#!/usr/bin/env node\n${script}`, { mode: 0o755 });
  }
});

afterAll(() => rmSync(folder, { recursive: true }));

type DataFile = { path: string; bytes: number };

async function npmRun(...words: string[]) {
  const PATH = join(folder, 'bin') + delimiter + process.env.PATH;
  const env = { ...process.env, PATH, ANDROID_HOME: join(folder, 'sdk') };
  const { stdout } = await promisify(execFile)('npm', ['run', '--silent', ...words], { env });
  return stdout.trim().split('\n');
}

test.each([
  ['dev', ['npx expo start {"ok":true}']],
  ['android', ['adb reverse', 'npx expo run:android {"ok":true}']],
])('npm run %s opens the app beside its services', async (command, calls) => {
  expect(await npmRun(command)).toEqual(calls);
});

test('npm run sign writes the catalog, with the files that it names', async () => {
  await npmRun('sign', '--', 'catalog', folder);
  const { payload } = JSON.parse(readFileSync(join(folder, 'catalog/v1/quran.json'), 'utf8'));
  const { packs, layers } = JSON.parse(payload);
  for (const { path, bytes } of [...packs, ...layers].flatMap(({ data }) => Object.values<DataFile>(data)))
    expect(readFileSync(join(folder, path))).toHaveLength(bytes);
});

/** Stands in for a package, which also contains the key and the address of its server. */
const PACKAGE = join(folder, 'app.apk');
writeFileSync(PACKAGE, `${readFileSync('data/built/keys.json', 'utf8')} https://packs.example`);
const RELEASE = ['sign', '--', 'release', folder, PACKAGE, 'https://packs.example/'];
const record = join(folder, 'apk/latest.json');

test('npm run sign gives a release the version and the number that its package is built with', async () => {
  const { expo } = JSON.parse(readFileSync('app.json', 'utf8'));
  const blocked = join(folder, `apk/velmo-${expo.version}.apk`);
  mkdirSync(blocked, { recursive: true });
  await expect(npmRun(...RELEASE)).rejects.toThrow();
  expect(existsSync(record), 'a release without its package').toBe(false);
  rmSync(blocked, { recursive: true });

  await npmRun(...RELEASE);
  expect(JSON.parse(readFileSync(record, 'utf8'))).toMatchObject({
    version: expo.version,
    versionCode: expo.android.versionCode,
    url: `https://packs.example/apk/velmo-${expo.version}.apk`,
  });
});

test('npm run sign refuses what no installed app would accept', async () => {
  await expect(npmRun(...RELEASE.with(4, 'none.apk'))).rejects.toThrow('There is no package none.apk');
  await expect(npmRun(...RELEASE.with(4, 'app.json'))).rejects.toThrow('built with another key');
  await expect(npmRun(...RELEASE.with(5, 'https://velmo.example'))).rejects.toThrow('for another server');
  const metadata = join(folder, 'output-metadata.json');
  writeFileSync(metadata, JSON.stringify({ elements: [{ versionCode: 0 }] }));
  await expect(npmRun(...RELEASE)).rejects.toThrow('has the versionCode 0');
  rmSync(metadata);

  const last = JSON.parse(readFileSync(record, 'utf8'));
  writeFileSync(record, JSON.stringify({ ...last, sha: 'not what was signed' }));
  await expect(npmRun(...RELEASE)).rejects.toThrow('signed with another key');

  const mistyped = join(folder, 'keys');
  vi.stubEnv('VELMO_KEYS', mistyped);
  for (const words of [RELEASE, ['sign', '--', 'catalog', folder], ['sign', '--', 'invite', '3']])
    await expect(npmRun(...words)).rejects.toThrow(`There is no key ${mistyped}`);
  expect(existsSync(mistyped)).toBe(false);
});
