// npm run bench: runs every bench/*.bench.ts, one after the other. Fails if a figure exceeds its limit.
import { readdirSync } from 'node:fs';
import { availableParallelism, loadavg } from 'node:os';
import { needChromium } from './chromium.mjs';
import { buildApp, makeReady } from './make.mjs';
import { run } from './step.mjs';

await needChromium();
await makeReady();
await buildApp();
const wanted = process.argv[2] ?? '';
for (const file of readdirSync('bench').filter(
  (name) => name.endsWith('.bench.ts') && name.includes(wanted),
)) {
  console.log(`\n${file.replace('.bench.ts', '')}`);
  const { code } = await run(`npx tsx bench/${file}`);
  process.exitCode ||= code;
  const [load] = loadavg(); // of the last minute
  if (load > availableParallelism())
    console.log('  The machine was busy: frames and times are worse than the app’s own.');
}
console.log(
  "\nTaken in V8, not in Hermes, the phone's slower engine: all times, frames a second and memory.",
);
