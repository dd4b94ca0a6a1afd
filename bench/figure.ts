/** Prints a measured figure beside its bound. One that leaves the bound fails the run. */
export function figure(name: string, value: number, unit: string, atMost?: number) {
  const bound = atMost === undefined ? '' : `at most ${atMost} ${unit}`;
  console.log(
    `  ${name.padEnd(36)}${`${value < 10 ? value.toFixed(1) : Math.round(value)} ${unit}`.padStart(12)}   ${bound}`,
  );
  if (atMost !== undefined && value > atMost) {
    console.log(`  ${name} is over its bound`);
    process.exitCode = 1;
  }
}

export const median = (values: number[]) => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)];
