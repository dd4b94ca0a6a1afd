import { expect, open, test } from './kit';

test('the app opens, on its first day and on any other', async ({ page }) => {
  await open(page, '/', { at: '2026-03-03T05:30:00Z', settings: null });
  await expect(page.locator('#root')).not.toBeEmpty();
  await open(page, '/');
  await expect(page.locator('#root')).not.toBeEmpty();
});
