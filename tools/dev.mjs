// npm run dev: the app in the browser, drawn anew with each change of its sources, beside its services.
import { makeReady } from './make.mjs';
import { run } from './step.mjs';

await makeReady();
const { require } = await import('tsx/cjs/api');
const { openHouse } = require('../services/server.ts', import.meta.url);
const house = await openHouse();
const { code } = await run('npx expo start --web', { EXPO_PUBLIC_SERVICES: house.address });
process.exit(code);
