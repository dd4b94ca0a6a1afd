import { afterEach, expect, test } from 'vitest';
import { quietFor } from '@/core/adhan/sound';
import { defaultSettings, type Settings } from '@/core/document/document';
import { defaultDeviceRecords, quietAt } from '@/core/document/records';
import { ADHAN_SOUNDS } from '@/core/document/terms';
import { adhanSoundOf, toCalcSettings, withAdhanSound } from '@/core/document/updaters';
import { noticeId, type PlannedNotice } from '@/core/notices/notices';
import { addDays, deviceZoneChanged, placeDateAt } from '@/core/prayer/civil-date';
import { dayEvents } from '@/core/prayer/day';
import { distanceKm } from '@/core/prayer/geo';
import { FARD, type FardPrayer, perPrayer } from '@/core/prayer/terms';
import { createI18n } from '@/core/text/i18n';
import { FakePhone } from './fake-phone';
import { makeScheduler } from './scheduler';

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;
/** How late Android is without exact alarms. */
const LATEST = 59 * MINUTE;
/** The time that the app takes to start, in which it can't show anything. */
const STARTING = 3000;
/** What rings while the phone is still being asked to change it belongs to the place before. */
const PLANNING = 1000;
const PLANE_KMH = 900;

const CITIES = [
  { label: 'Cairo', lat: 30.04, lng: 31.24, zone: 'Africa/Cairo' },
  { label: 'London', lat: 51.5, lng: -0.12, zone: 'Europe/London' },
  { label: 'Los Angeles', lat: 34.05, lng: -118.24, zone: 'America/Los_Angeles' },
  { label: 'Sydney', lat: -33.87, lng: 151.21, zone: 'Australia/Sydney' },
  { label: 'Jakarta', lat: -6.2, lng: 106.85, zone: 'Asia/Jakarta' },
];
const cairo: Settings = { ...defaultSettings(), setupComplete: true, location: CITIES[0] };
const i18n = createI18n();

const ownZone = process.env.TZ;
function movePhoneTo(zone: string | undefined) {
  if (zone === undefined) delete process.env.TZ;
  else process.env.TZ = zone;
  deviceZoneChanged();
}
afterEach(() => movePhoneTo(ownZone));

type Due = { key: string; prayer: FardPrayer; at: Date };

/** The adhans between two instants, straight from the days' times. */
function dueBetween(from: Date, to: Date, settings: Settings): Due[] {
  const calc = toCalcSettings(settings);
  const { enabled, delayMinutes } = settings.adhan;
  const zone = settings.location.zone ?? '';
  const due: Due[] = [];
  const last = addDays(placeDateAt(to, zone), 1);
  for (let date = addDays(placeDateAt(from, zone), -1); date <= last; date = addDays(date, 1)) {
    const day = dayEvents(date, calc);
    for (const prayer of FARD.filter((name) => enabled[name])) {
      const at = new Date(Number(day[prayer]) + delayMinutes[prayer] * MINUTE);
      if (at >= from && at <= to) due.push({ key: `${date}:${prayer}`, prayer, at });
    }
  }
  return due;
}

/** Chances that fall the same way in every run of the test. */
function dice(seed: number) {
  let state = seed;
  const next = () => {
    state = (state * 48_271) % 2_147_483_647;
    return state / 2_147_483_647;
  };
  const below = (count: number) => Math.floor(next() * count);
  return { next, below, pick: <Value>(list: readonly Value[]) => list[below(list.length)] };
}

/** A user who does everything in a year that could cost an adhan. */
class Owner {
  readonly phone = new FakePhone(Date.UTC(2026, 0, 1));
  settings = cairo;
  device = defaultDeviceRecords();
  refused = 0;
  readonly faults: string[] = [];
  private scheduler = makeScheduler(this.phone);
  private readonly dice: ReturnType<typeof dice>;
  /** The adhans that have come, by city, and when. */
  private heard = new Map<string, number>();
  /** Those that the phone, without exact alarms, still has to bring. */
  private late: Due[] = [];

  constructor(seed: number) {
    this.dice = dice(seed);
  }

  private readonly habits: (() => void)[] = [
    () => {}, // opens the app again
    () => this.restart(),
    () => {
      this.phone.stopByForce();
      this.restart();
    },
    () => {
      const location = this.dice.pick(CITIES);
      const hours = distanceKm(this.settings.location, location) / PLANE_KMH;
      this.phone.goTo(this.phone.time + Math.round(hours * HOUR));
      this.settings = { ...this.settings, location };
      movePhoneTo(location.zone);
    },
    () => this.phone.goTo(this.phone.time + this.dice.below(5 * 24) * HOUR), // turns the clock ahead
    () => {
      this.phone.time -= this.dice.below(3 * 24) * HOUR; // and back
      this.heard = new Map([...this.heard].filter(([, at]) => at <= this.phone.time));
    },
    () => this.setAdhan({ delayMinutes: perPrayer(() => this.dice.below(7) * 5) }),
    () => this.setAdhan({ enabled: perPrayer(() => this.dice.next() < 0.8) }),
    () => {
      this.settings = withAdhanSound(this.settings, this.dice.pick(FARD), this.dice.pick(ADHAN_SOUNDS));
    },
    () => {
      const span = this.dice.pick(['next', 'twoHours', 'untilFajr'] as const);
      this.device = { ...this.device, quiet: quietFor(span, this.settings, this.phone.now()) };
      this.phone.device.update(() => this.device);
    },
    () => {
      this.phone.exact = !this.phone.exact;
    },
  ];

  async openApp() {
    const { phone, dice } = this;
    if (!this.late.length) dice.pick(this.habits)();
    phone.shown = [];
    const from = phone.time;

    phone.refuses = () => dice.next() < 0.02;
    while (!(await this.schedule())) {
      this.refused += 1;
      phone.goTo(phone.time + MINUTE);
    }
    phone.refuses = () => false;
    const { calls } = phone;
    await this.schedule();
    if (phone.calls !== calls)
      this.faults.push(`${phone.now().toISOString()}: a second run changed something`);

    phone.goTo(phone.time + Math.floor(dice.next() ** 3 * 7 * DAY));
    this.compare(from);
  }

  private schedule() {
    return this.scheduler.scheduleAdhans(this.settings, createI18n()).then(
      () => true,
      () => false,
    );
  }

  private compare(from: number) {
    const { phone, settings, late } = this;
    const nameOf = ({ key }: Due) => `${settings.location.label} ${key}`;
    const due = dueBetween(new Date(from + 1), phone.now(), settings);
    const expected = [...late, ...due.filter((event) => !this.heard.has(nameOf(event)))];
    this.late = expected.filter(({ key, at }) => phone.listed.get(key)?.at === Number(at));

    for (const event of expected) {
      const at = Number(event.at);
      const latest = at + (phone.exact ? STARTING + MINUTE : LATEST);
      const heard = this.soundOf(event);
      const came = phone.shown.filter(({ id }) => id === event.key);
      const right = came.filter((one) => one.at >= at && one.at <= latest && one.heard === heard);
      const wanted = this.late.includes(event) ? 0 : 1;
      if (came.length !== wanted || right.length !== wanted) {
        this.faults.push(`${nameOf(event)} at ${event.at.toISOString()}: ${JSON.stringify(came)}`);
      }
      this.heard.set(nameOf(event), at);
    }
    const unasked = phone.shown.filter(
      ({ id, due }) =>
        due > from + PLANNING && !id.startsWith('runs-out') && expected.every(({ key }) => key !== id),
    );
    this.faults.push(...unasked.map(({ id }) => `${id} came unasked`));
  }

  private soundOf({ prayer, at }: Due) {
    const sound = quietAt(this.device, Number(at)) ? 'silent' : adhanSoundOf(this.settings, prayer);
    if (sound === 'adhan') return `adhan_${prayer === 'fajr' ? 'fajr' : 'standard'}.mp3`;
    return sound === 'vibrate' ? 'vibrates' : 'silent';
  }

  private setAdhan(adhan: Partial<Settings['adhan']>) {
    this.settings = { ...this.settings, adhan: { ...this.settings.adhan, ...adhan } };
  }

  private restart() {
    this.phone.start(STARTING);
    this.scheduler = makeScheduler(this.phone);
  }
}

test.each([1, 2, 3])('a year of restarts, flights and turned clocks costs no adhan (%i)', async (seed) => {
  const owner = new Owner(seed);
  while (owner.phone.time < Date.UTC(2027, 0, 1)) await owner.openApp();
  expect(owner.faults).toEqual([]);
  expect(owner.refused).toBeGreaterThan(20);
});

test('a refused call costs one notice, and the next run brings it', async () => {
  const phone = new FakePhone(Date.UTC(2026, 4, 10));
  const { scheduleAdhans } = makeScheduler(phone);
  await scheduleAdhans(cairo, i18n);
  const all = [...phone.listed.keys()];
  expect(all).toHaveLength(36); // a week of adhans, and the notice that they run out

  phone.stopByForce();
  phone.listed.clear();
  const { calls } = phone;
  phone.refuses = () => phone.calls === calls + 3;
  await expect(scheduleAdhans(cairo, i18n)).rejects.toThrow('refused');
  expect(phone.listed.size).toBe(35);
  await scheduleAdhans(cairo, i18n);
  expect([...phone.listed.keys()].sort()).toEqual(all.sort());
});

test.each([-30, 5000])(
  'an adhan that comes late comes once, also if the app starts %i ms after its time',
  async (ms) => {
    const phone = new FakePhone(Date.UTC(2026, 4, 10));
    phone.exact = false;
    await makeScheduler(phone).scheduleAdhans(cairo, i18n);
    const [first] = [...phone.listed.values()];
    phone.goTo(first.at + ms);
    const { scheduleAdhans } = makeScheduler(phone);
    await scheduleAdhans(cairo, i18n);
    expect(phone.shown).toEqual([]);
    phone.goTo(first.at + LATEST);
    expect(phone.shown.map(({ id }) => id)).toEqual([first.id]);
    phone.shown = []; // tapped
    await scheduleAdhans(cairo, i18n);
    expect(phone.shown).toEqual([]);
  },
);

test('the end of a quiet span does not take away the adhan that it silenced last', async () => {
  const phone = new FakePhone(Date.UTC(2026, 4, 10));
  phone.exact = false;
  const { scheduleAdhans } = makeScheduler(phone);
  const quiet = quietFor('next', cairo, phone.now());
  phone.device.update((now) => ({ ...now, quiet }));
  await scheduleAdhans(cairo, i18n);
  const [first] = [...phone.listed.values()];
  expect([first.at, first.sound]).toEqual([quiet?.until, null]);

  phone.goTo(first.at + 1);
  phone.device.update((now) => ({ ...now, quiet: null }));
  await scheduleAdhans(cairo, i18n);
  phone.goTo(first.at + LATEST);
  expect(phone.shown.map(({ id, heard }) => [id, heard])).toEqual([[first.id, 'silent']]);
});

test('an adhan that falls due while the app starts is shown as soon as it can, once', async () => {
  const phone = new FakePhone(Date.UTC(2026, 4, 10));
  phone.hasOwnModule = false;
  await makeScheduler(phone).scheduleAdhans(cairo, i18n);
  const [first, second] = [...phone.listed.values()];
  phone.goTo(first.at - 1000);
  phone.start(STARTING);
  expect(phone.shown).toEqual([]);
  const { scheduleAdhans, showDropped } = makeScheduler(phone);
  await scheduleAdhans(cairo, i18n);
  expect(phone.shown.map(({ id, heard }) => [id, heard])).toEqual([[first.id, 'adhan_fajr.mp3']]);
  phone.shown = []; // swiped away
  phone.goTo(phone.time + STARTING);
  await showDropped(phone.dropped[0]); // which the busy app hears only now
  await scheduleAdhans(cairo, i18n);
  expect(phone.shown).toEqual([]);

  phone.goTo(second.at + 1000); // shown by the phone itself, and tapped
  await makeScheduler(phone).scheduleAdhans(cairo, i18n);
  expect(phone.shown.map(({ id }) => id)).toEqual([second.id]);
});

test.each([
  ['for the widgets, and then opened', 5 * MINUTE, cairo],
  ['because it has reached a city to the west', 0, { ...cairo, location: CITIES[1] }],
  ['because the user opened it at once', 0, cairo],
])(
  'an adhan that was swiped away stays silent if the phone started the app %s',
  async (_, wait, settings) => {
    const phone = new FakePhone(Date.UTC(2026, 4, 10));
    await makeScheduler(phone).scheduleAdhans(cairo, i18n);
    const [first] = [...phone.listed.values()];
    phone.goTo(first.at + 1000);
    phone.shown = [];
    await phone.notices.dismiss(first.id);
    const { scheduleAdhans } = makeScheduler(phone);
    phone.goTo(phone.time + wait);
    await scheduleAdhans(settings, i18n);
    expect(phone.shown).toEqual([]);
  },
);

test('notices that the phone drops while the app is busy are shown then, each once', async () => {
  const phone = new FakePhone(Date.UTC(2026, 4, 10));
  phone.hasOwnModule = false;
  const { scheduleAdhans, scheduleNotices, showDropped } = makeScheduler(phone);
  await scheduleAdhans(cairo, i18n);
  const [adhan] = [...phone.listed.values()];
  const reminder = reminderAt(adhan.at);
  await scheduleNotices('plan', () => [reminder], i18n);
  phone.busy = true;
  phone.goTo(adhan.at);
  const ids = [adhan.id, reminder.id];
  for (const notice of [...phone.dropped]) await showDropped(notice);
  expect(phone.dropped.map(({ id }) => id)).toEqual([...ids, ...ids]);
  phone.busy = false;
  for (const notice of phone.dropped) await showDropped(notice);
  expect(phone.shown.map(({ id }) => id)).toEqual(ids);
});

test.each([
  ['a minute later', MINUTE, 1],
  ['only when it would mislead', HOUR, 0],
])('an adhan that was missed at the start and refused, and can be shown %s', async (_, wait, times) => {
  const phone = new FakePhone(Date.UTC(2026, 4, 10));
  phone.hasOwnModule = false;
  await makeScheduler(phone).scheduleAdhans(cairo, i18n);
  const [first] = [...phone.listed.values()];
  phone.goTo(first.at - 1000);
  phone.start(STARTING);
  phone.listed.clear();
  const { scheduleAdhans } = makeScheduler(phone);
  const { calls } = phone;
  phone.refuses = () => phone.calls === calls + 1;
  await expect(scheduleAdhans(cairo, i18n)).rejects.toThrow('refused');
  expect(phone.listed.size).toBe(36); // those to come
  phone.goTo(phone.time + wait);
  await scheduleAdhans(cairo, i18n);
  await scheduleAdhans(cairo, i18n);
  expect(phone.shown.map(({ id }) => id)).toEqual(Array(times).fill(first.id));
});

test('an adhan whose change the phone refused is not called again at its new time', async () => {
  const phone = new FakePhone(Date.UTC(2026, 4, 10));
  const { scheduleAdhans } = makeScheduler(phone);
  await scheduleAdhans(cairo, i18n);
  const [first] = [...phone.listed.values()];
  const later = { ...cairo, adhan: { ...cairo.adhan, delayMinutes: perPrayer(() => 10) } };
  phone.refuses = () => true;
  await expect(scheduleAdhans(later, i18n)).rejects.toThrow('refused');
  phone.refuses = () => false;
  phone.goTo(first.at + MINUTE);
  await scheduleAdhans(later, i18n);
  phone.goTo(first.at + HOUR);
  expect(phone.shown.map(({ id }) => id)).toEqual([first.id]);
});

test.each([
  ['with', 6],
  ['without', 3], // only the app itself removes them
])(
  '%s the app’s own module the adhan still comes if nobody ever clears the notices away',
  async (own, days) => {
    const phone = new FakePhone(Date.UTC(2026, 4, 10));
    phone.hasOwnModule = own === 'with';
    const { scheduleAdhans } = makeScheduler(phone);
    for (let opened = 0; opened < 6; opened += 1) {
      await scheduleAdhans(cairo, i18n);
      phone.goTo(phone.time + days * DAY);
    }
    expect(phone.shown).toHaveLength(6 * days * 5);
  },
);

test('the notice that asks to open the app stays until then, also when the others are removed', async () => {
  const phone = new FakePhone(Date.UTC(2026, 4, 10));
  const { scheduleAdhans, removeOldNotices } = makeScheduler(phone);
  await scheduleAdhans(cairo, i18n);
  phone.goTo(phone.time + 12 * DAY);
  await removeOldNotices(); // the phone runs the closed app for a countdown
  expect(await phone.notices.shown()).toEqual([expect.stringMatching(/^runs-out/)]);
  await scheduleAdhans(cairo, i18n);
  expect(await phone.notices.shown()).toEqual([]);
});

test('the notice that the adhans run out stands at every moment', async () => {
  const phone = new FakePhone(Date.UTC(2026, 4, 10));
  const { scheduleAdhans } = makeScheduler(phone);
  await scheduleAdhans(cairo, i18n);
  phone.goTo(phone.time + 2 * DAY);
  const counts: number[] = [];
  phone.refuses = () => {
    counts.push([...phone.listed.keys()].filter((id) => id.startsWith('runs-out')).length);
    return false;
  };
  await scheduleAdhans(cairo, i18n);
  expect(counts.length).toBeGreaterThan(10);
  expect(Math.min(...counts)).toBe(1);
});

test('while the phone shows no notices the adhans stay armed, and no other kind is touched', async () => {
  const phone = new FakePhone(Date.UTC(2026, 4, 10));
  const { scheduleAdhans, scheduleNotices, postQuietNotice } = makeScheduler(phone);
  const reminder = (day: number) => reminderAt(Date.UTC(2026, 4, 10 + day));
  const jobs = [
    scheduleAdhans(cairo, i18n),
    scheduleNotices('plan', () => [5, 4, 3, 2, 1].map(reminder), i18n),
    postQuietNotice('placeMoved', 'Moved', '', i18n),
  ];
  await Promise.all(jobs);
  const all = [...phone.listed.keys()];
  expect(all.slice(-4)).toEqual([1, 2, 3, 4].map((day) => reminder(day).id));
  phone.granted = false;
  await scheduleAdhans(cairo, i18n);
  expect([...phone.listed.keys()]).toEqual(all);
  phone.goTo(phone.time + 6 * HOUR);
  expect(phone.shown.map(({ id }) => id)).toEqual(['placeMoved']);
  phone.granted = true; // in the phone's settings, without opening the app
  phone.goTo(phone.time + 6 * HOUR);
  expect(phone.shown.length).toBeGreaterThan(1);

  await scheduleNotices('plan', () => [], i18n);
  expect([...phone.listed.keys()].filter((id) => id.startsWith('plan'))).toEqual([]);
  await scheduleAdhans({ ...cairo, setupComplete: false }, i18n);
  expect(phone.listed.size).toBe(0);
});

test('what is due still comes, as late as the phone brings it, unless it is no longer wanted', async () => {
  const phone = new FakePhone(Date.UTC(2026, 4, 10, 12));
  phone.exact = false;
  const { scheduleNotices } = makeScheduler(phone);
  const [wanted, unwanted] = [20, 30].map((minutes) => reminderAt(phone.time + minutes * MINUTE));
  const planOf = (notices: PlannedNotice[]) => (now: Date) => notices.filter(({ at }) => at > now);
  await scheduleNotices('plan', planOf([wanted, unwanted]), i18n);
  phone.goTo(Number(unwanted.at));
  await scheduleNotices('plan', planOf([wanted]), i18n);
  phone.goTo(phone.time + HOUR);
  expect(phone.shown.map(({ id }) => id)).toEqual([wanted.id]);

  // After a flight to the east, today's notice was due there already.
  const today = reminderAt(phone.time + 10 * HOUR);
  await scheduleNotices('plan', planOf([today]), i18n);
  await scheduleNotices('plan', planOf([{ ...today, at: new Date(phone.time - MINUTE) }]), i18n);
  expect(phone.listed.size).toBe(0);
});

function reminderAt(time: number): PlannedNotice {
  const at = new Date(time);
  const id = noticeId('plan', `r1:${at.toISOString()}`);
  return { kind: 'plan', id, at, title: 'Read', body: '', sound: 'silent', silent: true };
}
