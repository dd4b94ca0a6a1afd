import { execSync } from 'node:child_process';
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { join, resolve } from 'node:path';

/** The licence texts of all that the phone's app contains. `files` are those in its bundle. */
export function licences(files) {
  const folders = new Set([...files, ...linked(), ...credited()].map(folderOf));
  const packages = [...folders]
    .filter((folder) => folder && existsSync(join(folder, 'package.json')))
    .map(read);
  const namesOf = new Map();
  for (const { title, license, origin, text } of packages.sort((a, b) => a.title.localeCompare(b.title))) {
    const ofTheirs = packages.find((other) => other.text && origin && other.origin === origin)?.text;
    const licence = text || ofTheirs || `${license} (its package has no licence text)\n${origin}`;
    namesOf.set(licence, [...(namesOf.get(licence) ?? []), title]);
  }
  const credits = readFileSync('CREDITS.md', 'utf8');
  return [
    credits.slice(credits.indexOf('\n## ')).trim(),
    ...[...namesOf].map(([licence, names]) => `${names.join(', ')}\n\n${licence}`),
  ].join(`\n\n${'_'.repeat(80)}\n\n`);
}

/** The folder of the package that a file belongs to. */
const folderOf = (file) => /^.*node_modules\/(@[^/]+\/)?[^/]+/.exec(resolve(file))?.[0];

/** A package with all its licence files. Those of one project's packages have the same `origin`. */
function read(folder) {
  const { name, version, license, repository } = JSON.parse(
    readFileSync(join(folder, 'package.json'), 'utf8'),
  );
  const texts = readdirSync(folder).filter((file) => /^(licen[cs]e|copying|notice)/i.test(file));
  return {
    title: `${name} ${version}`,
    license,
    origin: repository?.url ?? repository ?? '',
    text: texts.map((file) => readFileSync(join(folder, file), 'utf8').trim()).join('\n\n'),
  };
}

/** The folders of the native code that Gradle builds into the app. Not all of it has a script in the bundle. */
function linked() {
  const ask = (question) =>
    JSON.parse(execSync(`npx expo-modules-autolinking ${question} --platform android --json`));
  const modules = ask('resolve').modules.flatMap(({ projects }) => projects);
  const libraries = Object.values(ask('react-native-config').dependencies);
  return [...modules.map(({ sourceDir }) => sourceDir), ...libraries.map(({ root }) => root)];
}

/** What the app's documents were made of: CREDITS.md names these packages in backticks. */
const credited = () =>
  [...readFileSync('CREDITS.md', 'utf8').matchAll(/`([^`]+)`/g)].map(([, name]) => `node_modules/${name}`);
