/** Prints a measured figure and its limit. Fails the run if it exceeds the limit. */
export function figure(name: string, value: number, unit: string, atMost = Infinity, atLeast = -Infinity) {
  const shown = value < 10 ? value.toFixed(1) : Math.round(value);
  const bound =
    atMost < Infinity ? `at most ${atMost} ${unit}` : atLeast > 0 ? `at least ${atLeast} ${unit}` : '';
  console.log(`  ${name.padEnd(36)}${`${shown} ${unit}`.padStart(12)}   ${bound}`);
  if (value > atMost || value < atLeast) {
    console.log(`  ${name} is out of its bound`);
    process.exitCode = 1;
  }
}

export const median = (values: number[]) => [...values].sort((a, b) => a - b)[Math.floor(values.length / 2)];

/** Milliseconds of the fastest run, since other work on the machine only ever adds time. */
export function quickest(run: () => void, runs = 30): number {
  const spans = Array.from({ length: runs }, () => {
    const start = performance.now();
    run();
    return performance.now() - start;
  });
  return Math.min(...spans);
}
