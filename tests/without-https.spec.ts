import { expect, open, test } from './kit';

// On such a page the browser withholds what tells something of the user. "localhost" alone is safe without HTTPS.
test.use({ baseURL: ({ server }, use) => use(server.address.replace('localhost', 'velmo.test')) });

for (const [path, buttons, reason] of [
  ['/location', ['Use my location'], 'finds your location only for pages opened over https'],
  ['/masjid', ['Use where I am'], 'finds your location only for pages opened over https'],
  ['/settings/adhan', ['Open settings'], 'allows this only for pages opened over https'],
  ['/qibla', [], 'opens the compass only for pages opened over https'],
  [
    '/listen',
    ['Download the model', 'Start listening'],
    'opens the microphone only for pages opened over https',
  ],
  ['/tv', ['Pair a phone', 'Pair'], 'keeps its secret safe only for pages opened over https'],
] as const)
  test(`on a page without HTTPS, ${path} says why it can’t`, async ({ page }) => {
    await open(page, path);
    for (const name of buttons) await page.getByText(name, { exact: true }).click();
    await expect(page.getByText(reason)).toBeVisible();
  });
