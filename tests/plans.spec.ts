import type { Page } from '@playwright/test';
import { expect, open, test } from './kit';

const plan = (page: Page) => page.getByTestId('plan.deck');

async function openDeck(page: Page) {
  await page.goto('/');
  await expect(page.getByTestId('home.hero.main')).toBeVisible();
  await page.getByTestId('home.deck.handle').click();
}

test('a plan is made in three taps, tells today’s share, and can be ended and taken back', async ({
  page,
}) => {
  await open(page, '/settings/calendar', { at: '2026-06-16T13:30:00Z' });
  await page.getByRole('button', { name: /Make a plan/ }).click();
  await page.getByRole('radio', { name: 'In 6 months' }).click();
  await expect(page.getByTestId('plan.sum')).toContainText('About 4 pages a day');
  await page.getByTestId('plan.save').click();
  await expect(page.getByText('Your plan is set')).toBeVisible();

  await openDeck(page);
  await expect(plan(page)).toContainText('Today’s reading · after Fajr');
  await expect(plan(page)).toContainText('Al-Faatiha 1');

  await page.goto('/settings/calendar');
  await page.getByRole('button', { name: /In 6 months/ }).click();
  await page.getByTestId('plan.end').click();
  await expect(page.getByRole('button', { name: /Make a plan/ })).toBeVisible();
  await page.getByRole('button', { name: 'Undo' }).click();
  await expect(page.getByRole('button', { name: /In 6 months/ })).toBeVisible();
});
