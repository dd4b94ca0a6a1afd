// npm start: the app and its services on one address, from whatever state the machine is in.
import { buildApp, makeReady } from './make.mjs';
import { load } from './services.mjs';

await makeReady();
await buildApp();
await load('main.ts');
