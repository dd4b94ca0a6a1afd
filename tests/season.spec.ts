import type { Page } from '@playwright/test';
import { defaultSettings } from '@/core/document/document';
import { fridayOf } from '@/core/document/masjid-times';
import { PERSON_KEY } from '@/core/document/split-store';
import { expect, LONDONER, open, test } from './kit';

const counting = {
  companion: { level: 'full', asked: true },
  fasting: { optIn: true, askedYear: 1447 },
  shawwal: { optIn: true, askedYear: 1447 },
} as const;

const openDeck = async (page: Page) => {
  await expect(page.getByTestId('home.hero.main')).toBeVisible();
  await page.getByTestId('home.deck.handle').click();
  await expect(page.getByTestId('home.sheet.top')).toBeInViewport();
};
const choose = (page: Page, answer: string) => page.getByTestId(`companion.choice.${answer}`).click();

/** Makes every save of the `person` records fail, but no other. Returns a function that ends this. */
async function refusePersonRecords(page: Page) {
  const accept = await page.evaluateHandle((personKey) => {
    const { setItem } = Storage.prototype;
    Storage.prototype.setItem = function (key, value) {
      if (key.endsWith(personKey)) throw new Error('full');
      setItem.call(this, key, value);
    };
    return () => {
      Storage.prototype.setItem = setItem;
    };
  }, PERSON_KEY);
  return () => accept.evaluate((restore) => restore());
}

test('on the eve of Ramadan the companion asks twice, and then keeps count', async ({ page }) => {
  const { companion, fasting } = defaultSettings();
  await open(page, '/', { at: '2026-02-17T19:45:00Z', settings: { companion, fasting } });
  await expect(page.getByTestId('companion.ask.fasting')).toContainText('Yes, keep count');
  await page.getByTestId('companion.choice.yes').dblclick(); // the second tap must not answer the next question
  await expect(page.getByTestId('companion.ask.level')).toBeVisible();
  await choose(page, 'full');
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await page.reload();
  await expect(page.getByTestId('home.hero.main')).toBeVisible();
  await expect(page.getByRole('dialog')).toHaveCount(0);

  await page.clock.setSystemTime('2026-02-18T12:30:00Z');
  await page.reload();
  await page.getByTestId('home.rail').click();
  await page.getByRole('button', { name: 'Change', exact: true }).click();
  const accept = await refusePersonRecords(page);
  await choose(page, 'today');
  await expect(page.getByTestId('companion.refused')).toBeVisible();
  await accept();
  await choose(page, 'today');
  await expect(page.getByTestId('home.times')).toContainText('Kept for later');
  await page.goto('/calendar');
  await page
    .getByRole('button', { name: /Feb 18.*Kept for later|18 February.*Kept for later|Kept for later/ })
    .click();
  await choose(page, 'fasting');
  await expect(page.getByTestId('fast.calendar')).toHaveCount(0);
  await page.reload();
  await expect(page.getByRole('button', { name: /Kept for later/ })).toHaveCount(0);
});

test('on a small phone with texts twice as large the companion’s questions can still be answered', async ({
  page,
}) => {
  await page.setViewportSize({ width: 360, height: 640 });
  await page.addInitScript(() => {
    document.addEventListener('readystatechange', () => {
      document.documentElement.style.fontSize = '200%';
    });
  });
  const { companion, fasting } = defaultSettings();
  await open(page, '/', { at: '2026-02-17T19:45:00Z', settings: { companion, fasting } });
  await choose(page, 'yes');
  await expect(page.getByTestId('companion.ask.level')).toBeVisible();
  await expect(page.getByTestId('sheet.scroll')).toHaveJSProperty('scrollTop', 0);
  await choose(page, 'full');
  await expect(page.getByRole('dialog')).toHaveCount(0);
});

test('each quick tap on a ring counts, until the next prayer', async ({ page }) => {
  await open(page, '/', { at: '2026-04-14T12:20:00Z', settings: counting });
  await openDeck(page);
  const ring = page.getByTestId('companion.tasbih.SubhanAllah');
  for (let tap = 0; tap < 5; tap += 1) await ring.tap();
  await expect(ring).toHaveAccessibleName('SubhanAllah: 5 of 33');
  await page.reload();
  await openDeck(page);
  await expect(ring).toHaveAccessibleName('SubhanAllah: 5 of 33');
  await page.clock.setSystemTime('2026-04-14T17:00:00Z');
  await page.reload();
  await openDeck(page);
  await expect(ring).toHaveAccessibleName('SubhanAllah: 0 of 33');
});

test('a user with missed days of Ramadan says which fast today’s was', async ({ page }) => {
  const fasts = { keptForLater: ['2026-02-20', '2026-02-21'], madeUp: [], daysOffSince: null };
  await open(page, '/', {
    at: '2026-03-24T10:00:00Z',
    settings: counting,
    stored: { [PERSON_KEY]: { v: 1, fasts } },
  });
  await openDeck(page);
  const shawwal = page.getByTestId('companion.shawwal');
  await shawwal.getByRole('button', { name: 'I fasted today' }).click();
  await choose(page, 'six');
  await expect(shawwal).toContainText('1 of 6');
  await shawwal.getByRole('button', { name: 'Undo' }).click();
  await expect(shawwal).toContainText('0 of 6');

  await shawwal.getByRole('button', { name: 'I fasted yesterday' }).click();
  await choose(page, 'six');
  await expect(shawwal).toContainText('1 of 6');
  await page.getByTestId('toast.undo').getByRole('button', { name: 'Undo' }).click();
  await expect(shawwal).toContainText('0 of 6');
  await page.getByRole('button', { name: 'More for today' }).click();
  await expect(page.getByTestId('companion.fasts')).toContainText('2 days to make up');
});

test('on days off from fasting nothing counts to iftar, and the deck leads to Friday’s page', async ({
  page,
}) => {
  const friday = fridayOf({ masjid: 'East London Mosque', sessions: [{ khutbah: 780, prayer: 800 }] });
  await open(page, '/', {
    at: '2026-02-24T17:10:00Z',
    settings: { ...counting, friday },
    stored: { [PERSON_KEY]: { v: 1, fasts: { daysOffSince: '2026-02-23' } } },
  });
  await expect(page.getByTestId('home.hero.main')).toContainText('Maghrib begins in');
  await page.getByTestId('home.rail').click();
  await expect(page.getByTestId('home.times')).toContainText('A few days off');
  await expect(page.getByTestId('home.times')).not.toContainText(/Iftar|Suhoor/);
  await page.getByRole('button', { name: 'Fasting again from today' }).click();
  await expect(page.getByTestId('home.times')).toContainText('Iftar in');

  await page.reload();
  await openDeck(page);
  await page.getByRole('button', { name: /^Jumu’ah in 3 days/ }).click();
  await expect(page.getByTestId('season.jumuah')).toContainText('Jumu’ah in 3 days');
});

test('on Eid the deck leads with Eid, and its page shows the prayer that the user goes to', async ({
  page,
}) => {
  const sessions = [480, 570].map((prayer) => ({ prayer, takbirat: null, label: '', venue: null }));
  const masjid = {
    ...LONDONER.masjid,
    eidPrayer: 480,
    eid: { sessions, going: null, announced: null },
  };
  await open(page, '/', {
    at: '2026-03-20T06:30:00Z',
    settings: { ...counting, masjid, friday: { ...LONDONER.friday, masjid: 'East London Mosque' } },
  });
  await openDeck(page);
  const first = page.getByTestId('home.sheet.top').locator('> *').first();
  await expect(first).toHaveAttribute('data-testid', 'companion.eid');
  await first.getByRole('radio', { name: '9:30 AM' }).click();
  await expect(first).toContainText('You chose 9:30 AM');
  await first.getByRole('button', { name: 'Close' }).click();
  await expect(first).not.toContainText('May Allah accept your Ramadan.');

  await page
    .getByTestId('home.deck.comingUp')
    .getByRole('button', { name: /^Eid Mubarak/ })
    .click();
  await expect(page.getByTestId('season.season')).toContainText('2nd Eid prayer9:30 AM');
});

test('a notice that keeps a day for later does so, and a wrong day changes nothing', async ({ page }) => {
  await open(page, '/fast-later?day=2026-05-12', { at: '2026-02-25T18:30:00Z', settings: counting });
  await expect(page.getByTestId('home.hero.main')).toBeVisible();
  await page.goto('/fast-later?day=2026-02-25');
  await expect(page.getByTestId('fast.later')).toBeVisible();
  const kept = await page.evaluate((key) => localStorage.getItem(`travels:${key}`), PERSON_KEY);
  expect(JSON.parse(kept ?? '').fasts.keptForLater).toEqual(['2026-02-25']);
  await choose(page, 'few');
  await expect(page.getByTestId('home.hero.main')).toBeVisible();
});
