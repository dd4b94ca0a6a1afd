// npm run sign: writes signed files for a public pack server. The services of `npm start` sign theirs by themselves.
//
// A release has the `version` and the `versionCode` of app.json. Raise both and run `npx expo prebuild` before you
// build its package: installed apps take an update only when its `versionCode` is greater than their own.
import { existsSync } from 'node:fs';
import { keyFile } from './keys.mjs';
import { makeReady } from './make.mjs';
import { load } from './services.mjs';
import { Failed } from './step.mjs';

const HOW = `npm run sign -- catalog FOLDER                      the list of voices and texts, with their files
npm run sign -- release FOLDER PACKAGE.apk SERVER   a new version of the app
npm run sign -- invite DAYS                         prints a code that allows contributing recordings

FOLDER is the root of the pack server, and SERVER its address.`;

/** The key that each command signs with, and how many words it takes. */
const COMMANDS = { catalog: ['catalog', 1], release: ['release', 3], invite: ['invites', 1] };

const [command, ...words] = process.argv.slice(2);
const [key, count] = COMMANDS[command] ?? [];
if (words.length !== count || (command === 'invite' && !(words[0] > 0))) throw new Failed(HOW);

// `npm run data` would make a new key, and apps refuse what isn't signed with the key that they were built with.
if (!existsSync(keyFile(key)))
  throw new Failed(
    `There is no key ${keyFile(key)}
Copy the one here that the app was built with, or name its folder with VELMO_KEYS.
If there was never an app, \`npm run data\` makes the first keys.`,
  );
await makeReady();
const commands = await load('sign.ts');
const problem = await commands[command](...words);
if (problem) throw new Failed(problem);
