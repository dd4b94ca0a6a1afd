// npm start: serves the app and its services on one address. First installs and builds what is missing.
import { buildApp, makeReady } from './make.mjs';
import { load } from './services.mjs';

await makeReady();
await buildApp();
await load('main.ts');
