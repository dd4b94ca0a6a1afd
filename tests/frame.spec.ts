import type { Locator, Page } from '@playwright/test';
import { PLACES, type TabPlace } from '@/core/shell/tabs';
import { doubleTap, expect, finger, left, open, test, top } from './kit';

test('an address that leads to nothing says so, and shows the way home', async ({ page }) => {
  for (const address of ['/nowhere/at-all', '/choose', '/time?row=moon', '/verse?ref=9:999', '/tvs/hall']) {
    await open(page, address);
    await page.getByTestId('nowhere').getByRole('button').click();
    await expect(page.getByTestId('home')).toBeInViewport();
  }
});

test('an address that leads on to a tab shows it in the tabs that are there', async ({ page }) => {
  for (const [address, tab] of [
    ['/settings/nowhere', 'settings'],
    ['/hifz', 'quran'],
  ]) {
    await open(page, address);
    await expect(page).toHaveURL(new RegExp(`/${tab}$`));
    await expect(page.getByTestId(`capsule.${tab}`)).toHaveCount(1);
  }
});

/** Checks that the tab is selected and highlighted, and that the browser has its address. */
async function opened(page: Page, { route, href }: TabPlace) {
  const tab = page.getByTestId(`capsule.${route}`);
  await expect(tab).toHaveAttribute('aria-selected', 'true');
  await expect(page).toHaveURL(new RegExp(`${href}$`));
  await expect.poll(() => left(page.getByTestId('capsule.highlight'))).toBe(await left(tab));
}

test('the tabs are changed by touch', async ({ page }) => {
  await open(page);
  for (const place of PLACES.toReversed()) {
    await page.getByTestId(`capsule.${place.route}`).tap();
    await opened(page, place);
  }
});

test('the tabs are changed by keyboard', async ({ page }) => {
  await page.emulateMedia({ reducedMotion: 'reduce' });
  await open(page, '/quran');
  await page.getByTestId('capsule.index').focus();
  await page.keyboard.press('Enter');
  await opened(page, PLACES[0]);
  for (const place of PLACES.slice(1)) {
    await page.keyboard.press('ArrowRight');
    await opened(page, place);
  }
});

test('a row that the keyboard leads to stands above the bar', async ({ page }) => {
  await open(page, '/settings');
  const bar = await top(page.getByTestId('capsule'));
  const row = page.locator('[data-testid^="settings."]:focus');
  let seen = 0;
  for (let presses = 0; presses < 30; presses++) {
    await page.keyboard.press('Tab');
    const box = await row.boundingBox({ timeout: 100 }).catch(() => null);
    if (!box) continue;
    expect(box.y + box.height).toBeLessThanOrEqual(bar);
    seen += 1;
  }
  expect(seen).toBeGreaterThan(8);
});

test('a card in a row is shown whole when the keyboard leads to it', async ({ page }) => {
  await open(page);
  await page.getByTestId('home.deck.handle').click();
  await expect(page.getByTestId('home.deck').locator(':focus')).toBeAttached(); // once it is open
  const cards = page.getByTestId('home.deck.comingUp');
  await cards.getByRole('button', { name: 'Listen to Surah Al-Kahf' }).focus();
  for (const name of [/^First ten days/, /^Day of Arafah/, /^Eid al-Adha/]) {
    await page.keyboard.press('Tab');
    const card = cards.getByRole('button', { name });
    await expect(card).toBeFocused();
    await expect(card).toBeInViewport({ ratio: 1 });
  }
});

test('a message stands over the bar for a moment', async ({ page }) => {
  await open(page, '/location', { settings: { followLocation: true } });
  await page.getByRole('button', { name: /^Leeds/ }).click();
  const message = page.getByRole('alert').filter({ hasText: 'Velmo no longer follows your location' });
  const foot = await message.evaluate((node) => node.getBoundingClientRect().bottom);
  await expect(message).toHaveCount(0);
  expect(foot).toBeLessThan(await top(page.getByTestId('capsule')));
});

test('the reader’s message for newcomers closes with the reader', async ({ page }) => {
  await open(page, '/quran');
  await page.getByTestId('quran.continue.go').click();
  await expect(page.getByRole('alert')).toContainText('hold an ayah for its meaning');
  await page.getByTestId('reader.back').click();
  await expect(page.getByRole('alert')).toHaveCount(0, { timeout: 1500 }); // a message would stay longer
});

test('Escape closes a sheet, and the screen behind it can be used again', async ({ page }) => {
  await open(page, '/settings/calendar');
  const door = page.getByTestId('settings.door.companion');
  await door.click();
  await expect(page.getByRole('dialog')).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await door.click();
  await expect(page.getByRole('dialog')).toBeVisible();
});

test('the browser’s Back leaves no sheet over another tab', async ({ page }) => {
  await open(page, '/');
  await page.getByRole('tab', { name: 'Masjid' }).click();
  await page.getByRole('button', { name: /^Paste its link/ }).click();
  await expect(page.getByRole('dialog')).toBeVisible();
  await page.goBack();
  await expect(page).toHaveURL('/');
  await expect(page.getByRole('dialog')).toBeHidden();
});

test('a double tap does what one tap does', async ({ page }) => {
  await open(page, '/settings');
  await doubleTap(page.getByTestId('settings.tvs'));
  await expect(page).toHaveURL('/tvs');

  await open(page, '/masjid');
  await doubleTap(page.getByRole('button', { name: /^Paste its link/ }));
  await expect(page.getByRole('dialog')).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await doubleTap(page.getByRole('button', { name: /^Find it near you/ }));
  await expect(page.getByRole('textbox', { name: 'Search a masjid, a city or a place' })).toBeFocused();
  await page.getByRole('button', { name: /km$/ }).first().click();
  await doubleTap(page.getByRole('button', { name: 'Just for today' }));
  await expect(page.getByRole('button', { name: 'Use no masjid' })).toBeVisible();
  await page.goBack();

  await page.getByRole('tab', { name: 'Qur’an' }).click();
  await doubleTap(page.getByLabel('Surahs 11 to 20'));
  await doubleTap(page.getByRole('textbox', { name: 'Search the Qur’an' }));
  await expect(page.getByRole('textbox', { name: 'Search the Qur’an' })).toBeFocused();
  await expect(page).toHaveURL('/quran');

  await page.getByRole('tab', { name: 'Home' }).click();
  await doubleTap(page.getByTestId('home.rail'));
  await expect(page.getByRole('dialog')).toHaveCount(1); // the opened day, with nothing over it

  await open(page, '/surah/18');
  await doubleTap(page.getByTestId('dock.chevronUp'));
  await expect(page.getByTestId('dock.nextSurah')).toBeVisible();
  await expect(page).toHaveURL('/surah/18');

  await open(page, '/hifz/portion');
  await doubleTap(page.getByTestId('hifz.portion.start'));
  await expect(page.getByRole('heading', { name: 'Choose a surah' })).toBeVisible();
});

test('a sheet closes when its head is pulled down, but not when the touch is cancelled', async ({ page }) => {
  await open(page, '/settings/calendar');
  await page.getByTestId('settings.door.companion').click();
  const panel = page.getByTestId('sheet.panel');
  await expect(panel).toBeVisible();
  const pull = async () => {
    const place = await rested(panel);
    const hand = await finger(page);
    await hand.down([195, place + 12]);
    for (let way = 20; way <= 300; way += 20) await hand.move([195, place + 12 + way]);
    await expect.poll(() => top(panel)).toBeGreaterThan(place + 200);
    return { hand, place };
  };
  const { hand, place } = await pull();
  await hand.lose();
  await expect.poll(() => top(panel)).toBe(place);

  await (await pull()).hand.up();
  await expect(panel).toHaveCount(0);
});

/** The position of an element once it no longer moves. */
async function rested(spot: Locator) {
  let last = Number.NaN;
  await expect
    .poll(async () => {
      const before = last;
      last = await top(spot);
      return last === before;
    })
    .toBe(true);
  return last;
}
