import type { Page } from '@playwright/test';
import { planDayOf } from '@/core/document/plan';
import { choiceFor, withChosenPlan } from '@/core/plans/choice';
import { createI18n } from '@/core/text/i18n';
import { expect, LONDONER, open, test } from './kit';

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

test('reading on in the reader moves the plan on, and says so', async ({ page }) => {
  const reading = { id: 'r1', surah: 18, ayah: 1 };
  const quran = {
    ...LONDONER.quran,
    reading: reading.id,
    readings: [{ ...reading, name: 'My reading', color: 'gold' as const }],
    resume: { surah: 18, ayah: 1 },
  };
  const now = new Date('2026-06-16T13:30:00Z');
  const choice = choiceFor(null, reading.id, planDayOf(now));
  const settings = withChosenPlan({ ...LONDONER, quran }, reading.id, choice, now, createI18n());
  await open(page, '/', { at: now.toISOString(), settings });
  await openDeck(page);
  await plan(page).getByRole('button').first().click();
  await expect(page).toHaveURL(/surah\/18\?ayah=1$/);
  await expect(page.getByText(/^The Cave ·/)).toBeVisible();
  await page.mouse.move(195, 500);
  await expect(async () => {
    await page.mouse.wheel(0, 300);
    await expect(page.getByText(/^Today’s reading is done$/)).toBeVisible({ timeout: 500 });
  }).toPass();
  await openDeck(page);
  await expect(page.getByTestId('home.deck.comingUp')).toBeInViewport();
  await expect(plan(page)).toHaveCount(0); // today's share is finished
});

test('on its card a sitting can be ticked, and one from a printed mushaf kept and taken back', async ({
  page,
}) => {
  await open(page, '/quran', { at: '2026-06-16T13:30:00Z' });
  const card = page.getByTestId('plan.card');
  await page.getByTestId('plan.new').click();
  await page.getByTestId('plan.save').click();
  await card.getByRole('checkbox', { name: 'Mark as read, After Fajr' }).click();
  await expect(card.getByRole('checkbox', { name: 'Mark as not read, After Fajr' })).toBeChecked();
  await page.reload();
  await expect(card.getByRole('checkbox', { name: 'Mark as not read, After Fajr' })).toBeChecked();

  await card.getByRole('button', { name: 'Change the plan' }).click();
  await page.getByRole('radio', { name: 'Own pace' }).click();
  await page.getByTestId('plan.save').click();
  await card.getByTestId('plan.own.log').click();
  await page.getByTestId('plan.log.keep').click();
  await expect(card).toContainText('1 sitting');
  await page.getByRole('button', { name: 'Undo' }).click();
  await expect(card).not.toContainText('1 sitting');
});
