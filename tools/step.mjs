import { spawn } from 'node:child_process';

/** Runs one step, and prints how long it took. Shows the step's own output only if it fails. */
export async function step(title, command, env = {}) {
  const began = Date.now();
  const took = () => `${Math.round((Date.now() - began) / 1000)} s`;
  const { isTTY } = process.stdout;
  process.stdout.write(isTTY ? title : `${title} …\n`);
  const clock = isTTY && setInterval(() => process.stdout.write(`\r${title}  ${took()}`), 1000);

  const { code, output } = await run(command, env, 'pipe');
  clearInterval(clock);
  process.stdout.write(`${isTTY ? '\r' : ''}${title}  ${code ? 'failed' : 'done'}, ${took()}\n`);
  if (code) throw new Failed(`${output.trim()}\n\nFailed: ${command}`);
}

/** Runs a shell command. `inherit` shows its output at once, `pipe` returns it. */
export function run(command, env = {}, stdio = 'inherit') {
  return new Promise((resolve) => {
    const child = spawn(command, {
      shell: true,
      stdio: stdio === 'pipe' ? ['ignore', 'pipe', 'pipe'] : stdio,
      env: { ...process.env, ...env },
    });
    let output = '';
    for (const stream of [child.stdout, child.stderr]) stream?.on('data', (text) => (output += text));
    child.on('close', (code) => resolve({ code: code ?? 1, output }));
  });
}

/** An error that is shown without its stack. */
export class Failed extends Error {}

process.on('uncaughtException', (error) => {
  console.error(error instanceof Failed ? `\n${error.message}` : error);
  process.exit(1);
});
