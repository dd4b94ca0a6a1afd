// npm test: types, linter, unit tests, then the journeys in a real browser.
import { readFileSync } from 'node:fs';
import { needChromium } from './chromium.mjs';
import { buildApp, makeReady } from './make.mjs';
import { run, step } from './step.mjs';

await makeReady();
await needChromium();
await step('Checking types', 'npx tsc --noEmit');
await step('Checking style', 'npx biome check --diagnostic-level=error .');
await buildApp();

const UNIT = 'test-results/unit.json';
const unit = await run(`npx vitest run --reporter=default --reporter=json --outputFile.json=${UNIT}`);
const { numPassedTests, numFailedTests } = JSON.parse(readFileSync(UNIT, 'utf8'));

const browser = await run('npx playwright test');
const { stats } = JSON.parse(readFileSync('test-results/browser.json', 'utf8'));

console.log(`\nunit: ${numPassedTests} passed, ${numFailedTests} failed`);
console.log(`browser: ${stats.expected + stats.flaky} passed, ${stats.unexpected} failed`);
process.exitCode = unit.code || browser.code;
