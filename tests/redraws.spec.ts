import { expect, open, test } from './kit';

/** Notes the components that React draws anew, as its developer tools do. */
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

test('a setting that one screen uses draws fewer than 50 components anew', async ({ page }) => {
  await page.addInitScript(NOTE_REDRAWS);
  await open(page, '/', { at: '2027-05-03T10:00:00Z' });
  await page.getByRole('tab', { name: 'Settings' }).click();
  await page.getByTestId('settings.row.adhan').click();
  const translit = page.getByTestId('settings.row.adhanTranslit');
  await translit.scrollIntoViewIfNeeded();
  await page.waitForTimeout(1000); // the screen has come to rest
  await page.evaluate('takeRedraws()');

  const before = await translit.isChecked();
  await translit.click();
  await expect(translit).toBeChecked({ checked: !before });
  const redraws = Number(await page.evaluate('takeRedraws()'));
  expect(redraws).toBeGreaterThan(0);
  expect(redraws).toBeLessThan(50);
});
