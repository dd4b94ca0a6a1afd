// npm run build: the browser app as plain files in dist/.
import { buildApp, makeReady } from './make.mjs';

await makeReady();
await buildApp();
console.log('The browser app stands in dist/');
