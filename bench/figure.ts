/** Prints a measured figure beside its bound. One that leaves the bound fails the run. */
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

export const median = (values: number[]) => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)];
