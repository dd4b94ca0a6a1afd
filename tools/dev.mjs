// npm run dev: serves the app in the browser with its services, and updates it with each change of the sources.
import { makeReady } from './make.mjs';
import { load } from './services.mjs';
import { run } from './step.mjs';

await makeReady();
const { startServer } = await load('server.ts');
const { address } = await startServer();
const { code } = await run('npx expo start', { EXPO_PUBLIC_SERVICES: address });
process.exit(code);
