import { planDayOf } from '@/core/document/plan';
import { SETTINGS_KEY } from '@/core/document/split-store';
import { choiceFor, withChosenPlan, withGoal } from '@/core/plans/choice';
import { createI18n } from '@/core/text/i18n';
import { expect, LONDONER } from './kit';
import type { Phone } from './phone/phone';
import { test } from './phone/test';

/** Where the reader's bar ends, and where the player begins. */
const [TOP, BOTTOM] = [96, 732];

/** The ayah right below the bar, and where it begins. */
function atTop(phone: Phone) {
  const ayah = phone.seenAt(TOP + 9).find((name) => name.startsWith('verse.')) ?? '';
  return { ayah, top: phone.placeOf(ayah)?.top ?? 0 };
}

test('the text stays where the user reads, whatever changes around it', async ({ phone }) => {
  const opened = { ayah: 'verse.140', top: expect.closeTo(TOP) };
  await phone.see('Maghrib');
  phone.go('surah/2?ayah=140');
  await phone.wait('the ayah', () => phone.placeOf('verse.140'));
  // Earlier ayahs are added above it for some seconds, also when another screen has covered it.
  phone.go('hifz/tasmi');
  await phone.see('Eyes closed');
  await phone.pass(3000);
  phone.back();
  await phone.wait('the whole surah', () => phone.placeOf('verse.1'));
  expect(atTop(phone)).toEqual(opened);

  await phone.press('reader.translation');
  await phone.pass(500);
  expect(atTop(phone)).toEqual(opened);
  await phone.press('reader.text');
  await phone.press('Larger: Arabic');
  phone.back();
  await phone.pass(500);
  expect(atTop(phone)).toEqual(opened);

  await phone.drag('reader.verses.list', 2000);
  const { ayah, top } = atTop(phone);
  for (const pause of [0, 28, 0, 28, 500]) {
    await phone.press('reader.translation');
    await phone.pass(pause);
  }
  expect(atTop(phone)).toEqual({ ayah, top: expect.closeTo(top, -1) });
});

test('the text follows the recitation, also after a swipe home', async ({ phone }) => {
  const isInSight = () => {
    const [, heard] = /ayah (\d+) of/.exec(phone.read()) ?? [];
    const { top, bottom } = phone.placeOf(`verse.${heard}`) ?? { top: 0, bottom: 0 };
    return top < BOTTOM && bottom > TOP;
  };
  await phone.see('Maghrib');
  phone.go('surah/55?ayah=20');
  await phone.press('dock.play');
  await phone.pass(40_000);
  await phone.wait('the recited ayah', isInSight);
  await phone.swipeHome('reader.verses.list');
  await phone.pass(1000);
  phone.come();
  await phone.pass(40_000);
  await phone.wait('the recited ayah', isInSight);
});

test('an ayah of a printed page is held, and takes a note', async ({ phone }) => {
  await phone.see('Maghrib');
  phone.go('surah/2?ayah=144');
  await phone.press('reader.mode.page');
  await phone.hold('page.ayah.2:145');
  await phone.press('ayah.note');
  await phone.wait('the keyboard', phone.isKeyboardOpen);
  phone.type('note.field', 'Tomorrow again');
  await phone.pass(100);
  await phone.press('Save'); // above the keyboard
  await phone.hold('page.ayah.2:145');
  await phone.see('Tomorrow again');
});

test.describe('with a page a day', () => {
  const at = '2026-05-05T11:00:00Z';
  const now = new Date(at);
  const quran = { ...LONDONER.quran, resume: { surah: 2, ayah: 30 } };
  const choice = withGoal(choiceFor(null, 'r1', planDayOf(now)), 'page', planDayOf(now));
  const settings = withChosenPlan({ ...LONDONER, quran }, 'r1', choice, now, createI18n());
  test.use({ at, stored: { [SETTINGS_KEY]: settings } });

  test('what was read to its end is done, and reading goes on where it was', async ({ phone }) => {
    await phone.see('Maghrib');
    phone.go('quran');
    await phone.see('NextAl-Baqara 30 ');
    await phone.press('After Fajr');
    await phone.wait('the ayahs', () => phone.placeOf('verse.31'));
    while ((phone.placeOf('verse.31')?.top ?? 0) > BOTTOM) await phone.drag('reader.verses.list', 300);
    await phone.pass(60_000);
    phone.back();
    await phone.see('NextAl-Baqara 31');
    expect(phone.read()).toContain('Ayah 30 of 286');

    await phone.press('After Dhuhr');
    await phone.press('reader.mode.page');
    await phone.pass(6000);
    phone.back();
    await phone.see('NextAl-Baqara 31'); // nobody reads as fast
    await phone.press('After Dhuhr');
    await phone.pass(120_000);
    phone.back();
    await phone.see('Today’s reading is done');
  });
});
