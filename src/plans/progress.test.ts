// @vitest-environment jsdom
import { expect, test } from 'vitest';
import { defaultSettings } from '@/core/document/document';
import { planSittings } from '@/core/document/plan';
import type { PacedPlan } from '@/core/document/reading';
import { withActiveReadingMoved } from '@/core/document/updaters';
import { choiceFor, withChosenPlan, withPaced } from '@/core/plans/choice';
import { planFor } from '@/core/plans/list';
import { ayahAt } from '@/core/quran/units';
import { createI18n } from '@/core/text/i18n';
import { settings } from '@/src/state/settings';
import { registerToastHost } from '@/src/state/toast';
import { announceProgress, changePlans } from './progress';

test('a message shows once for what reading completes, and none for what is ticked on the plan itself', () => {
  const i18n = createI18n('en-US');
  const said: string[] = [];
  const show = (text: string) => {
    said.push(text);
    return () => {};
  };
  registerToastHost({ show, offer: () => {}, lift: () => {} });
  const notify = () => announceProgress(settings.read().quran.plans, i18n);
  const readTo = (index: number) => {
    const { surah, ayah } = ayahAt(index);
    settings.update((now) => withActiveReadingMoved(now, surah, ayah));
    notify();
  };
  const now = new Date();
  const choice = withPaced(choiceFor(null, 'r1', 0), { from: 'start', after: ['fajr', 'dhuhr', 'isha'] });

  notify();
  changePlans(() => withChosenPlan({ ...defaultSettings(), setupComplete: true }, 'r1', choice, now, i18n));
  notify();
  const plan = planFor(settings.read(), 'r1') as PacedPlan;
  const [first, second, third] = planSittings(plan);
  readTo(first.to - 1);
  expect(said).toEqual([]);
  readTo(first.to + 1);
  expect(said).toEqual(['After Fajr: read']);

  changePlans((now) => withActiveReadingMoved(now, ayahAt(second.to + 1).surah, ayahAt(second.to + 1).ayah));
  notify();
  expect(said).toHaveLength(1);
  readTo(third.to + 1);
  readTo(third.to + 2);
  expect(said).toEqual(['After Fajr: read', 'Today’s reading is done']);
});
