// npm start: the app and its services on one address, from whatever state the machine is in.
import { buildApp, makeReady } from './make.mjs';

await makeReady();
await buildApp();
const { require } = await import('tsx/cjs/api');
require('../services/main.ts', import.meta.url);
