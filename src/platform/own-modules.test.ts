import { readdirSync, readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { OwnModules } from '@/tests/phone/own-modules';

/** The app would use these modules, but they aren't written yet. */
const UNWRITTEN = ['VelmoFocus', 'VelmoListener', 'VelmoText', 'VelmoZone'];

const filesIn = (folder: string, ending: string) =>
  readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter((name) => name.endsWith(ending))
    .map((name) => `${folder}/${name}`);
const read = (file: string) => readFileSync(file, 'utf8');
const found = (text: string, pattern: RegExp) => [...text.matchAll(pattern)].map(([, name]) => name);

test('each Android module of the app is linked, used and simulated: a name that differs only makes it missing', () => {
  const sources = filesIn('modules', 'Module.kt').map(read);
  const classes = sources.map((text) => `${found(text, /^package (\S+)/g)}.${found(text, /^class (\w+)/gm)}`);
  const linked = filesIn('modules', 'expo-module.config.json').flatMap(
    (file) => JSON.parse(read(file)).android.modules,
  );
  expect(linked.sort(), 'expo-module.config.json').toEqual(classes.sort());

  const written = sources.flatMap((text) => found(text, /\bName\("(\w+)"\)/g));
  const used = filesIn('src/platform', '.ts').flatMap((file) =>
    found(read(file), /requireOptionalNativeModule.*\('(Velmo\w+)'\)/g),
  );
  expect(used.sort(), 'src/platform/').toEqual([...written, ...UNWRITTEN].sort());

  const { byName } = new OwnModules(
    class {
      emit() {}
    },
  );
  expect(Object.keys(byName), 'tests/phone/own-modules.ts').toEqual(expect.arrayContaining(written));
});
