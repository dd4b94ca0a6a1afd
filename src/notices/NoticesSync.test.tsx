// @vitest-environment jsdom
import { act, render } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { defaultSettings, type Settings, withQuran } from '@/core/document/document';
import { masjidOf } from '@/core/document/masjid';
import { DAY_MS } from '@/core/numbers';
import { createI18n } from '@/core/text/i18n';
import { permissions } from '@/src/state/permissions';
import { person } from '@/src/state/records';
import { settings } from '@/src/state/settings';
import { ClockContext, makeClock } from '@/src/ui/clock';
import { FakePhone } from './fake-phone';
import { NoticesSync } from './NoticesSync';
import { NOTICE_PLANS, PLANNED_KINDS } from './plans';
import { makeScheduler } from './scheduler';

const IN_RAMADAN = Date.UTC(2026, 2, 15, 9);
const phone = new FakePhone(IN_RAMADAN);
const { scheduleNotices } = makeScheduler(phone);
/** The kinds that the phone was asked for. */
const asked: string[] = [];
vi.mock('./schedule', () => ({
  scheduleNotices: (...job: Parameters<typeof scheduleNotices>) => {
    asked.push(job[0]);
    return scheduleNotices(...job);
  },
}));

const cairo = { label: 'Cairo', lat: 30.04, lng: 31.24, zone: 'Africa/Cairo' };
const change = (fields: Partial<Settings>) => () => settings.update((now) => ({ ...now, ...fields }));

test('the phone holds the notices as planned now, and is asked only when they have changed', async () => {
  vi.useFakeTimers({ now: IN_RAMADAN, toFake: ['Date'] });
  change({ ...defaultSettings(), setupComplete: true, location: cairo })();
  permissions.set({ notifications: true, exactAlarms: true });
  const clock = makeClock(phone.now());
  /** Compares what the phone holds with a fresh plan. Returns for which kinds of notices it was asked. */
  const after = async (work: () => unknown) => {
    asked.length = 0;
    await act(async () => void work());
    await act(() => scheduleNotices('stillRight', () => [], createI18n())); // waits for the others
    const input = { settings: settings.read(), now: phone.now(), i18n: createI18n(), notificationsOn: true };
    const planned = PLANNED_KINDS.flatMap((kind) => NOTICE_PLANS[kind]({ ...input, records: person.read() }));
    const text = ({ id, at, title }: { id: string; at: Date | number; title: string }) =>
      `${id} ${Number(at)} ${title}`;
    expect([...phone.listed.values()].map(text).sort()).toEqual(planned.map(text).sort());
    return [...asked];
  };

  const sync = (
    <ClockContext value={clock}>
      <NoticesSync />
    </ClockContext>
  );
  expect(await after(() => render(sync))).toEqual(PLANNED_KINDS);
  expect(await after(change({ fasting: { optIn: true, askedYear: 1447 } }))).toEqual(['afterIftar']);
  expect(await after(change({ masjid: masjidOf({ eidPrayer: 450 }) }))).toEqual(['eid']);
  expect(await after(change({ location: { ...cairo, lng: 33 } }))).toEqual(['afterIftar', 'lastTen']);
  expect(await after(change(withQuran(settings.read(), { resume: { surah: 2, ayah: 255 } })))).toEqual([]);
  const daysOff = { ...person.read().fasts, daysOffSince: '2026-03-16' };
  expect(await after(() => person.update((now) => ({ ...now, fasts: daysOff })))).toEqual(['afterIftar']);
  const tomorrow = () => {
    phone.goTo(IN_RAMADAN + DAY_MS);
    vi.setSystemTime(phone.time);
    clock.set(phone.now());
  };
  expect(await after(tomorrow)).toEqual(['afterIftar', 'lastTen']);
  expect(phone.shown.length).toBeGreaterThan(0);
});
