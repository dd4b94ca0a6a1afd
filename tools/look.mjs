// npm run look -- settings 'surah/112 > More': draws screens as a phone shows them, and prints the files. Without a name it
// draws the home; what follows a ">" is tapped on. `--size 360x640 --text 1.3` is a small phone with larger texts, and
// `--out` another folder.
import { resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { build } from 'esbuild';
import { needChromium } from './chromium.mjs';
import { buildPhoneApp, makeReady } from './make.mjs';

await needChromium();
await makeReady();
await buildPhoneApp();
const outfile = resolve('node_modules/.cache/look.mjs');
const external = ['./data/*.mjs']; // which read the files beside them
const code = { entryPoints: ['tests/phone/look.ts'], outfile, bundle: true, packages: 'external', external };
await build({ ...code, platform: 'node', format: 'esm' });
await import(pathToFileURL(outfile));
