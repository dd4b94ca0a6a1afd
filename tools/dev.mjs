// npm run dev: the app in the browser, drawn anew with each change of its sources, beside its services.
import { makeReady } from './make.mjs';
import { load } from './services.mjs';
import { run } from './step.mjs';

await makeReady();
const { startServer } = await load('server.ts');
const { address } = await startServer();
const { code } = await run('npx expo start --web', { EXPO_PUBLIC_SERVICES: address });
process.exit(code);
