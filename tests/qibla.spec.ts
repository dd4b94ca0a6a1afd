import type { Locator, Page } from '@playwright/test';
import { KAABA, qibla } from '@/core/prayer/geo';
import { expect, LONDONER, open, screenReaderLines, test } from './kit';

const bearing = qibla(LONDONER.location).bearing as number;

/** Gives the browser a compass, and returns a function that turns it. */
async function compass(page: Page, start: number) {
  await page.addInitScript((heading) => {
    const event = 'deviceorientationabsolute';
    const needle = Object.assign(window, { heading });
    // Ignores the browser's own event, which says that it has no compass.
    window.addEventListener(event, (told) => told.isTrusted && told.stopImmediatePropagation());
    setInterval(() => {
      const alpha = (360 - needle.heading) % 360;
      window.dispatchEvent(new DeviceOrientationEvent(event, { alpha, absolute: true }));
    }, 30);
  }, start);
  return (heading: number) => page.evaluate((next) => void Object.assign(window, { heading: next }), heading);
}

/** An element's clockwise rotation, from 0 to 360. */
const turned = (spot: Locator) =>
  spot.evaluate((node) => {
    const { a, b } = new DOMMatrix(getComputedStyle(node).transform);
    return ((Math.atan2(b, a) * 180) / Math.PI + 360) % 360;
  });

test('the dial turns with the phone by the short way, and tells how to turn to the qibla', async ({
  page,
}) => {
  const turnTo = await compass(page, 350);
  await open(page, '/qibla');
  const status = page.getByTestId('qibla.status');
  const dial = page.getByTestId('qibla.dial.turned');
  await expect(status).toHaveText('Turn right');
  await expect(page.getByLabel('Heading 350°, N')).toBeVisible();
  await expect.poll(() => turned(dial)).toBeCloseTo(10, 0);

  const passed = dial.evaluate(async (node) => {
    const angles: number[] = [];
    for (const end = performance.now() + 1500; performance.now() < end; ) {
      await new Promise(requestAnimationFrame);
      const { a, b } = new DOMMatrix(getComputedStyle(node).transform);
      angles.push((Math.atan2(b, a) * 180) / Math.PI);
    }
    return Math.max(...angles.map(Math.abs));
  });
  await turnTo(10);
  expect(await passed).toBeLessThan(45);
  await expect.poll(() => turned(dial)).toBeCloseTo(350, 0);

  await turnTo(bearing + 40);
  await expect(status).toHaveText('Turn left');
  await turnTo(bearing);
  await expect(status).toHaveText('Facing the Qibla');
  await expect
    .poll(() => turned(page.getByTestId('qibla.needle')).then((at) => (at + 180) % 360))
    .toBeCloseTo(180, 0);
  await expect.poll(() => screenReaderLines(page)).toContain('image 119° from north. Facing the Qibla');
});

test('without a compass the dial shows the bearing to the degree, and a sentence tells it', async ({
  page,
}) => {
  await open(page, '/qibla');
  await expect(page.getByText('This device has no compass. Face 119° from north')).toBeVisible();
  await expect.poll(() => turned(page.getByTestId('qibla.needle'))).toBeCloseTo(bearing, 1);
  const middle = async (spot: Locator) => {
    const { x, y, width, height } = (await spot.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 };
    return [x + width / 2, y + height / 2];
  };
  const [x, y] = await middle(page.getByTestId('qibla.dial'));
  const [kaabaX, kaabaY] = await middle(page.getByTestId('qibla.kaaba'));
  expect((Math.atan2(kaabaX - x, y - kaabaY) * 180) / Math.PI).toBeCloseTo(bearing, 0);
});

test('after a journey it asks whether the place is still right, and turns to the new one', async ({
  page,
  context,
}) => {
  await context.grantPermissions(['geolocation']);
  await context.setGeolocation({ latitude: LONDONER.location.lat, longitude: LONDONER.location.lng });
  const location = { label: 'Istanbul, TR', lat: 41.01, lng: 28.97, zone: 'Europe/Istanbul' };
  await open(page, '/qibla', { settings: { location } });
  await expect(page.getByTestId('qibla.facts')).toContainText('152°');
  await page.getByRole('button', { name: 'Still in Istanbul?' }).click();
  await page.getByRole('button', { name: 'Use where I am' }).click();
  await expect(page.getByTestId('qibla.facts')).toContainText('119°');
});

test('at the Kaaba there is nothing to turn to', async ({ page }) => {
  await open(page, '/qibla', { settings: { location: { ...KAABA, label: 'Makkah' } } });
  await expect(page.getByTestId('qibla.status')).toHaveText('You are at the Kaaba.');
});

test('someone without a place is led to choose one', async ({ page }) => {
  await open(page, '/qibla', { settings: null });
  await page.getByRole('button', { name: 'Begin' }).waitFor();
  await page.goBack();
  await page.getByRole('button', { name: 'Choose city' }).click();
  await expect(page.getByRole('button', { name: 'Begin' })).toBeVisible();
});
