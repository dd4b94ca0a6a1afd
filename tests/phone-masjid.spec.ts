import { expect } from './kit';
import { REDRAWN } from './phone/pictures';
import { test } from './phone/test';

const MINUTE = 60_000;

test('a masjid is added, with the keyboard open and a photo from another app', async ({ phone }) => {
  await phone.see('Maghrib');
  phone.go('masjid-add');
  await phone.see('Its name');
  phone.type('Its name', 'Corner musalla');
  await phone.press('Type the address');
  await phone.see('Street, city');
  phone.type('Type the address', '12 High Street, Leed');
  await phone.press('12 High Street, Leeds, England');

  await phone.press('Add a photo of the posted timetable');
  await phone.press('Take a photo');
  await phone.refuse('camera');
  await phone.see('Velmo was not allowed to use the camera');
  await phone.press('Add a photo of the posted timetable');
  await phone.press('Choose from your photos');
  await phone.pass(10 * MINUTE);
  expect(phone.givePhoto('library', Buffer.from('a large PNG with its place and time'))).toBe(true);
  await phone.see('Timetable photo added');

  phone.type('The masjid’s phone', '020 7946 0000'); // the keyboard stays open
  await phone.press('Save and send for review');
  await phone.see(
    'Corner musallaDefault · today12 High Street, Leeds, England · added by you, waiting for review',
  );
  const { body } = await phone.wait('the sent photo', () =>
    phone.sent.find(({ method }) => method === 'PUT'),
  );
  expect(REDRAWN.equals(body)).toBe(true);
});

test('a TV is paired by its code and named, and still known after Android has ended the app', async ({
  phone,
  server,
}) => {
  const page = await (await fetch(`${server.address}/tv`)).text();
  const [, link] = /href="\/(pair[^"]*)"/.exec(page) ?? [];
  await phone.see('Maghrib');
  phone.go('tvs/pair');
  for (const _ of ['once', 'twice']) {
    await phone.press('Allow the camera');
    await phone.refuse('camera');
    await phone.pass(1000);
  }
  await phone.press('Allow the camera');
  await phone.pass(1000);
  expect(phone.isAway()).toBe(true); // Android no longer asks, so the phone's settings are open
  phone.permissions.give('camera');
  phone.come();
  await phone.press('Allow the camera');

  phone.pointAt('https://velmo.example');
  await phone.see('That is not a Velmo pairing code.');
  phone.pointAt(`velmo://${link}`);
  await phone.press('pair.confirm.yes');
  await phone.see('Paired with Living room.');
  await phone.press('tv.settings');
  await phone.wait('the TV’s name', () => phone.type('tv.name', 'Prayer hall'));
  await phone.see('Save');
  phone.back(); // closes the keyboard
  phone.back();
  await phone.see('Paired with Living room.');
  phone.endApp();
  await phone.pass(MINUTE);
  phone.openApp();

  await phone.see('Maghrib');
  phone.go('tvs');
  await phone.press('Prayer hall');
  await phone.see('On, at home');
  await phone.press('tv.toggle');
  await phone.see('Reciting Al-Faatiha, ayah 1');
});

test('the form for a masjid stays at the name while it is typed, also when it was opened for the times', async ({
  phone,
}) => {
  await phone.see('Maghrib');
  phone.go('masjid-add?focus=times');
  await phone.see('Its name');
  await phone.press('Save and send for review');
  await phone.see('Its name is needed');
  await phone.pass(1000); // the form scrolls to its top
  phone.type('Its name', 'Corner musalla');
  await phone.pass(1000);
  expect(phone.placeOf('Its name')?.top).toBeGreaterThan(0);
});
