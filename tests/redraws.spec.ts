import { expect, open, test } from './kit';

/** Records the components that React re-renders, as its developer tools do. */
const NOTE_REDRAWS = `{
  let drawn = 0;
  const PERFORMED_WORK = 1;
  const look = (fiber) => {
    for (let at = fiber; at; at = at.sibling) {
      const before = at.alternate;
      if (before && typeof at.type !== 'string' && at.flags & PERFORMED_WORK) drawn += 1;
      if (!before || at.child !== before.child) look(at.child);
    }
  };
  window.takeRedraws = () => [drawn, (drawn = 0)][0];
  const ignore = () => undefined;
  window.__REACT_DEVTOOLS_GLOBAL_HOOK__ = {
    supportsFiber: true,
    renderers: new Map(),
    inject: () => 1,
    onCommitFiberRoot: (_, { current }) => look(current),
    onCommitFiberUnmount: ignore,
    onPostCommitFiberRoot: ignore,
  };
}`;

test('a setting that one screen uses re-renders fewer than 50 components', async ({ page }) => {
  await page.addInitScript(NOTE_REDRAWS);
  await open(page, '/', { at: '2027-05-03T10:00:00Z' });
  await page.getByRole('tab', { name: 'Settings' }).click();
  await page.getByTestId('settings.row.adhan').click();
  const translit = page.getByTestId('settings.row.adhanTranslit');
  await translit.scrollIntoViewIfNeeded();
  // Waits until everything has loaded after the start.
  await expect.poll(() => page.evaluate('takeRedraws()'), { intervals: [1500] }).toBe(0);

  const before = await translit.isChecked();
  await translit.click();
  await expect(translit).toBeChecked({ checked: !before });
  const redraws = Number(await page.evaluate('takeRedraws()'));
  expect(redraws).toBeGreaterThan(0);
  expect(redraws).toBeLessThan(50);
});

test('a new minute re-renders only what shows the time, and nothing off screen', async ({ page }) => {
  await page.addInitScript(NOTE_REDRAWS);
  await open(page, '/', { at: '2027-05-03T10:00:20Z', stored: { 'velmo.hint.deck': '1' } });
  await page.getByTestId('home.rail').waitFor();
  /** How many components re-render in three minutes, and how often the stage changes. */
  const minutes = async () => {
    await expect.poll(() => page.evaluate('takeRedraws()'), { intervals: [1500] }).toBe(0);
    await page.evaluate(() => {
      const stage = document.querySelector('[data-testid="home.stage"]') as Element;
      let changes = 0;
      const seen = new MutationObserver((records) => (changes += records.length));
      seen.observe(stage, { subtree: true, childList: true, characterData: true, attributes: true });
      Object.assign(window, { takeChanges: () => changes });
    });
    for (let minute = 0; minute < 3; minute += 1) await page.clock.runFor(60_000);
    return page.evaluate('[takeRedraws(), takeChanges()]') as Promise<[number, number]>;
  };
  const [atRest, changes] = await minutes();
  expect(changes).toBeGreaterThan(0);
  expect(atRest).toBeLessThan(40);

  await page.getByTestId('home.rail').click();
  const [day, underDay] = await minutes();
  expect(underDay).toBe(0);
  expect(day).toBeLessThan(350);
  await page.keyboard.press('Escape');
  await page.getByTestId('home.times').waitFor({ state: 'hidden' });

  await page.getByTestId('home.deck.handle').click();
  expect((await minutes())[1]).toBe(0);
  await page.keyboard.press('Escape');

  await page.getByRole('tab', { name: 'Settings' }).click();
  expect(await minutes()).toEqual([0, 0]);
});

test('a new minute re-renders no world while the home asks a traveller where they are', async ({ page }) => {
  await page.addInitScript(NOTE_REDRAWS);
  const location = { label: 'Berlin', lat: 52.52, lng: 13.405, zone: 'Europe/Berlin' };
  await open(page, '/', { at: '2027-05-03T10:00:20Z', settings: { location } });
  await page.getByText('Still in Berlin?').waitFor();
  await expect.poll(() => page.evaluate('takeRedraws()'), { intervals: [1500] }).toBe(0);
  await page.clock.runFor(60_000);
  expect(await page.evaluate('takeRedraws()')).toBeLessThan(200);
});
