// npm test: types, linter, unit tests, then the journeys in a real browser.
import { existsSync, readFileSync, rmSync } from 'node:fs';
import { needChromium } from './chromium.mjs';
import { buildApp, buildPhoneApp, makeReady } from './make.mjs';
import { run, step } from './step.mjs';

await makeReady();
await needChromium();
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

/** What a runner counted, or nothing when it broke down before it could count. */
function report(runner, read) {
  const file = `test-results/${runner}.json`;
  return existsSync(file) ? read(JSON.parse(readFileSync(file, 'utf8'))) : [0, 0];
}

/** A file that can't even be loaded has no tests to count, and has failed all the same. */
function tally({ code }, [passed, failed]) {
  return `${passed} passed, ${Math.max(failed, code ? 1 : 0)} failed`;
}
