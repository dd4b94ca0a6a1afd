import { expect, pairTv, test } from './kit';

test('a TV is paired by its link, steered within a moment, and takes settings', async ({ page }) => {
  await pairTv(page);
  await expect(page.getByTestId('tv.line')).toContainText('On');
  await page.getByRole('button', { name: /^Open Velmo on the TV/ }).click();
  await expect(page.getByTestId('tv.said')).toHaveText('Velmo is on screen');

  await page.getByTestId('tv.toggle').click();
  await expect(page.getByTestId('tv.recitation')).toContainText('ayah 1');
  await page.getByTestId('tv.surah').click();
  await page
    .getByRole('button', { name: /Al-Kahf/ })
    .first()
    .click();
  await expect(page.getByTestId('tv.recitation')).toHaveText('Reciting Al-Kahf, ayah 1');
  const asked = Date.now();
  await page.getByTestId('tv.toggle').click();
  await expect(page.getByTestId('tv.recitation')).toContainText('Paused');
  expect(Date.now() - asked).toBeLessThan(1000);

  await page.getByTestId('tv.send').click();
  await page.getByTestId('send.go').click();
  await expect(page.getByTestId('tv.line')).toBeVisible();
  const tv = await page.context().newPage();
  await tv.goto('/tv');
  await expect(tv.locator('#state')).toContainText('London');

  await page.getByTestId('tv.settings').click();
  await page.getByTestId('settings.row.textSize').click();
  await page.getByText('Larger', { exact: true }).click();
  await expect(page.getByTestId('settings.row.textSize')).toContainText('Saved on the TV');
  const ayahMode = page.getByTestId('settings.row.ambAyah');
  await ayahMode.click();
  await expect(ayahMode).not.toBeChecked();
  await expect(ayahMode).toContainText('Saved on the TV');
  await page.getByRole('radio', { name: '24-hour' }).click();
  await expect(page.getByRole('radio', { name: '24-hour' })).toBeChecked();
  await expect(page.getByTestId('settings.row.clock')).toContainText('Saved on the TV');
});

test('the pairing lasts, its secret is in no plain store, and unpairing forgets it', async ({ page }) => {
  await pairTv(page);
  const secret = await page.goto('/tv').then(async () => {
    const link = (await page.locator('#pair').getAttribute('href')) ?? '';
    return new URL(link, 'http://x').searchParams.get('k') ?? '';
  });
  expect(secret).toHaveLength(32);
  await page.goto('/tvs');
  const stored = await page.evaluate(() => JSON.stringify({ ...localStorage }));
  expect(stored).toContain('Living room');
  expect(stored).not.toContain(secret);
  await page.getByRole('button', { name: /Living room/ }).click();
  await page.getByTestId('tv.unpair').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Unpair this TV' }).click();
  await expect(page.getByText(/No TV yet/)).toBeVisible();
});

test('from the home a TV is watched only while the deck is in front', async ({ page }) => {
  await page.clock.install();
  await pairTv(page);
  await expect(page.getByTestId('tv.line')).toContainText('at home'); // the connection of this page isn't counted below
  let links = 0;
  page.on('websocket', (link) => {
    links += 1;
    link.on('close', () => {
      links -= 1;
    });
  });
  await page.goto('/');
  await page.getByTestId('home.deck.handle').click();
  await expect(page.getByRole('button', { name: /^Your TVs\. Living room/ })).toBeInViewport();
  await expect.poll(() => links).toBe(1);
  await page.getByTestId('home.deck.comingUp').getByRole('button').last().click();
  await expect(page).toHaveURL(/calendar/);
  await page.clock.fastForward(61_000);
  await expect.poll(() => links).toBe(0);
});

test('the home doesn’t show a TV that is off as it was when it was last on', async ({ page }) => {
  await page.routeWebSocket(/:8001/, (link) => link.close());
  await page.route('**/remote/v1/tv/*/state', async (route) => {
    const answer = await route.fetch();
    const mailbox = await answer.json();
    const seenAt = new Date(Date.parse(mailbox.seenAt) - 3_600_000).toISOString();
    await route.fulfill({ response: answer, json: { ...mailbox, seenAt } });
  });
  await pairTv(page);
  await expect(page.getByTestId('tv.line')).toContainText('Off or asleep');
  await page.goto('/');
  await page.getByTestId('home.deck.handle').click();
  await expect(page.getByRole('button', { name: /^Your TVs\. Living room/ })).toContainText('Last seen');
});
