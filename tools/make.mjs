import { createHash } from 'node:crypto';
import {
  cpSync,
  createReadStream,
  createWriteStream,
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  writeFileSync,
} from 'node:fs';
import { join } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { constants, createBrotliCompress, createGzip } from 'node:zlib';
import { Failed, run, step } from './step.mjs';

const [major, minor] = process.versions.node.split('.').map(Number);
if (major < 20 || (major === 20 && minor < 19))
  throw new Failed(`This needs Node 20.19 or newer, and runs on ${process.version}`);

process.chdir(join(import.meta.dirname, '..'));

/** Installs the packages and makes the app's documents, if they are missing or out of date. */
export async function makeReady() {
  if (!installed()) await step('Installing packages', 'npm ci --no-audit --no-fund');
  const { code } = await run('npm run --silent data');
  if (code) process.exit(code);
  layOutRuntime();
}

/** Copies the listening model's runtime into the app, since the bundler can't include it. */
function layOutRuntime() {
  mkdirSync('public/ort', { recursive: true });
  for (const name of ['ort.wasm.min.js', 'ort-wasm-simd-threaded.mjs', 'ort-wasm-simd-threaded.wasm'])
    cpSync(`node_modules/onnxruntime-web/dist/${name}`, `public/ort/${name}`);
}

/** Builds the browser app into dist/, unless that is up to date. */
export async function buildApp() {
  const sources = stampOfSources();
  if (existsSync(STAMP) && readFileSync(STAMP, 'utf8') === sources) return;
  await step('Building the browser app', 'npx expo export --platform web --output-dir dist');
  await Promise.all(files('dist').filter(packs).map(pack));
  writeFileSync(STAMP, sources);
}

const STAMP = 'dist/.stamp';

const PHONE_APP = 'node_modules/.cache/phone-app';

/** Builds the app for Android in a form that the tests run without a phone (tests/phone/phone.ts). */
export async function buildPhoneApp() {
  const stamp = join(PHONE_APP, '.stamp');
  const standIns = files('tests/phone').filter((name) => name.endsWith('.js'));
  const sources = stampOfSources(['tools/unused.cjs', ...standIns]);
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === sources) return;
  const command = `npx expo export --platform android --no-bytecode --no-minify --output-dir ${PHONE_APP}`;
  await step('Building the app for the phone', command, { STAND_IN_PHONE: '1' });
  writeFileSync(stamp, sources);
}

/** Files that aren't part of the browser app. */
const ASIDE =
  /^(node_modules|dist|android|art|bench|services|tests|tools|test-results|playwright-report|\..*)$/;

function stampOfSources(more = []) {
  const hash = createHash('sha256');
  const rooms = readdirSync('.', { withFileTypes: true }).filter(({ name }) => !ASIDE.test(name));
  const sources = rooms.flatMap((room) => (room.isDirectory() ? files(room.name) : [room.name]));
  const aside = /\.(md|test\.tsx?)$|^data.built.(packs|tones)./; // these belong to the pack server
  for (const file of [...sources.filter((name) => !aside.test(name)), ...more].sort())
    hash.update(file).update(readFileSync(file));
  const settings = Object.entries(process.env).filter(([name]) => name.startsWith('EXPO_PUBLIC_'));
  return hash.update(JSON.stringify(settings.sort())).digest('hex');
}

const files = (folder) =>
  readdirSync(folder, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map((entry) => join(entry.parentPath, entry.name));

/** Whether every package of the lock file is installed in its version. */
function installed() {
  const list = 'node_modules/.package-lock.json';
  if (!existsSync(list)) return false;
  const packages = (file) => JSON.parse(readFileSync(file, 'utf8')).packages;
  const present = packages(list);
  return Object.entries(packages('package-lock.json')).every(
    ([path, { version, optional }]) =>
      !path || optional || (present[path]?.version === version && existsSync(path)),
  );
}

const packs = (file) => /\.(html|js|css|json|svg|ttf|wasm)$/.test(file);
/** Writes both compressed forms, since browsers accept the smaller one only over HTTPS. */
const pack = (file) =>
  Promise.all([
    pipeline(createReadStream(file), createGzip({ level: 9 }), createWriteStream(`${file}.gz`)),
    pipeline(
      createReadStream(file),
      createBrotliCompress({ params: BROTLI }),
      createWriteStream(`${file}.br`),
    ),
  ]);
const BROTLI = { [constants.BROTLI_PARAM_QUALITY]: 9, [constants.BROTLI_PARAM_LGWIN]: 24 };
