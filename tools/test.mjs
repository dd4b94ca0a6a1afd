// npm test: checks types and style, then runs the unit tests and the journeys in a real browser.
import { existsSync, readFileSync, rmSync } from 'node:fs';
import { needChromium } from './chromium.mjs';
import { buildApp, buildPhoneApp, makeReady } from './make.mjs';
import { run, step } from './step.mjs';

await needChromium();
await makeReady();
await step('Checking types', 'npx tsc --noEmit');
await step('Checking style', 'npx biome check --diagnostic-level=error .');
await buildApp();
await buildPhoneApp();

rmSync('test-results', { recursive: true, force: true });
const unit = await run(
  'npx vitest run --reporter=default --reporter=json --outputFile.json=test-results/unit.json',
);
const units = report('unit', (all) => [all.numPassedTests, all.numFailedTests]);
const browser = await run('npx playwright test');
const journeys = report('browser', ({ stats }) => [stats.expected + stats.flaky, stats.unexpected]);

console.log(`\nunit: ${tally(unit, units)}\nbrowser: ${tally(browser, journeys)}`);
process.exitCode = unit.code || browser.code;

/** The report of a test runner, or nothing if it crashed before writing one. */
function report(runner, read) {
  const file = `test-results/${runner}.json`;
  return existsSync(file) ? read(JSON.parse(readFileSync(file, 'utf8'))) : [0, 0];
}

/** Also counts a test file as failed if it couldn't be loaded and so has no tests. */
function tally({ code }, [passed, failed]) {
  return `${passed} passed, ${Math.max(failed, code ? 1 : 0)} failed`;
}
