import { expect, open, test } from './kit';

test('the app opens on every address of its own', async ({ page }) => {
  for (const path of ['/', '/?mode=calendar']) {
    await open(page, path, { at: '2026-03-03T05:30:00Z' });
    await expect(page.locator('#root')).not.toBeEmpty();
  }
});
