// npm run build: builds the browser app into dist/. With `-- phone`, builds the app for tests/phone*.spec.ts.
import { buildApp, buildPhoneApp, makeReady } from './make.mjs';

await makeReady();
if (process.argv.includes('phone')) await buildPhoneApp();
else {
  await buildApp();
  console.log('The browser app stands in dist/');
}
