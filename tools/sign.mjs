// npm run sign: writes signed files for a public pack server, with the keys in ~/.velmo/keys.
//
//     npm run sign -- catalog FOLDER
//     npm run sign -- release FOLDER PACKAGE.apk https://packs.example
//     npm run sign -- invite DAYS          (prints a code that allows contributing recordings)
//
// FOLDER is the root of the pack server. The services of `npm start` sign their catalog by themselves.
// A release has the `version` and the `versionCode` of app.json. Raise both and run `npx expo prebuild` before you
// build its package: installed apps take an update only when its `versionCode` is greater than their own.
import { makeReady } from './make.mjs';
import { load } from './services.mjs';
import { Failed } from './step.mjs';

/** How many words each command takes after its first. */
const MORE = { catalog: 0, release: 2, invite: 0 };

const [what, first, ...more] = process.argv.slice(2);
if (!first || more.length !== MORE[what] || (what === 'invite' && !(first > 0))) {
  throw new Failed(
    'npm run sign -- catalog FOLDER\nnpm run sign -- release FOLDER PACKAGE.apk SERVER\nnpm run sign -- invite DAYS',
  );
}
await makeReady();
const commands = await load('sign.ts');
await commands[what](first, ...more);
