import { DEFAULT_RECITER } from '@/core/content/built-in';
import { startServer } from './server';

const { PORT, HOST } = process.env;

/** Without a wish, the first free one of these. */
const ports = PORT ? [Number(PORT)] : [4000, 4001, 4002, 4003, 4004, 0];

async function open([port, ...others]: number[]) {
  try {
    return await startServer({ port, host: HOST });
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'EADDRINUSE' || !others.length) throw error;
    return open(others);
  }
}

open(ports).then(
  ({ address }) => {
    console.log(`\n  Velmo is open: ${address}\n`);
    // Its first answer takes a while: it shouldn't be the first listener who waits.
    fetch(`${address}/recitations/${DEFAULT_RECITER}/manifest.json`).catch(() => {});
  },
  (error) => {
    console.error(`Velmo could not open: ${error.message}`);
    process.exit(1);
  },
);
