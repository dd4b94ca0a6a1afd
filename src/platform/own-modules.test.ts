import { readdirSync, readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { Native } from '@/tests/phone/native';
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

  const functions = sources.map((text) => found(text, /Function\("(\w+)"\)/g).sort());
  const simulated = new OwnModules().expo();
  expect(Object.keys(simulated).sort(), 'tests/phone/own-modules.ts').toEqual([...written].sort());
  written.forEach((name, at) => {
    const members = Object.keys(simulated[name]).filter((member) => !(member in new Native()));
    expect(members.sort(), name).toEqual(functions[at]);
  });
});

test('the receiver that keeps the phone awake for its notices goes before that of the installed library', () => {
  const library = 'node_modules/expo-notifications';
  const filter = (priority: string) =>
    new RegExp(
      `<intent-filter${priority}>\\s*<action android:name="expo.modules.notifications.NOTIFICATION_EVENT"`,
    );
  expect(read('modules/phone/android/src/main/AndroidManifest.xml')).toMatch(filter(''));
  expect(read(`${library}/android/src/main/AndroidManifest.xml`)).toMatch(filter(' android:priority="-1"'));

  const { version } = JSON.parse(read(`${library}/package.json`));
  expect(read('modules/phone/android/build.gradle')).toContain(`expo.modules.notifications:${version}"`);
  const [service] = filesIn(`${library}/android/src/main`, '/NotificationsService.kt');
  expect(read(service)).toContain('TRIGGER_TYPE = "trigger"');
});
