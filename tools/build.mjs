// npm run build: the browser app as plain files in dist/. With `-- phone`, the one that tests/phone.spec.ts runs.
import { buildApp, buildPhoneApp, makeReady } from './make.mjs';

await makeReady();
if (process.argv.includes('phone')) await buildPhoneApp();
else {
  await buildApp();
  console.log('The browser app stands in dist/');
}
