import { networkInterfaces } from 'node:os';
import { DEFAULT_RECITER } from '@/core/content/built-in-voices';
import { startServer } from './server';

// Starts the app in the browser with all its services.

const { PORT, HOST } = process.env;

/** Uses the first free one, unless PORT is set. */
const ports = PORT ? [Number(PORT)] : [4000, 4001, 4002, 4003, 4004, 0];

async function open([port, ...others]: number[]) {
  try {
    return await startServer({ port, host: HOST });
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'EADDRINUSE' || !others.length) throw error;
    return open(others);
  }
}

/** This machine's addresses in the local network, if the server listens there. */
function ofOtherDevices(address: string): string[] {
  if (HOST !== '0.0.0.0' && HOST !== '::') return [];
  return Object.values(networkInterfaces())
    .flatMap((each) => each ?? [])
    .filter(({ family, internal }) => family === 'IPv4' && !internal)
    .map((each) => address.replace('localhost', each.address));
}

open(ports).then(
  ({ address }) => {
    console.log(`\n  Velmo is open: ${address}`);
    for (const other of ofOtherDevices(address)) console.log(`  On other devices: ${other}`);
    console.log();
    // Requested in advance, since the first answer takes a while.
    fetch(`${address}/recitations/${DEFAULT_RECITER}/manifest.json`).catch(() => {});
  },
  (error) => {
    console.error(`Velmo could not open: ${error.message}`);
    process.exit(1);
  },
);
