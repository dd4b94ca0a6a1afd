import { expect, test } from 'vitest';
import { defaultSettings, type Settings } from '@/core/document/document';
import { toCalcSettings } from '@/core/document/updaters';
import { dayEvents } from '@/core/prayer/day';
import { createI18n } from '@/core/text/i18n';
import { AdhanPlayer } from './adhan-player';
import { AdhanScheduler, type SchedulerPlatform } from './adhan-scheduler';
import { IqamahChime } from './iqamah-chime';
import { lastAdhansView, wakeNoticeView } from './settings-lines';

const MINUTE = 60_000;
const settings: Settings = {
  ...defaultSettings(),
  setupComplete: true,
  location: { label: 'Cairo', lat: 30.04, lng: 31.24, zone: 'Africa/Cairo' },
};
const { dhuhr } = dayEvents('2026-05-10', toCalcSettings(settings));
const memory = () => {
  const values = new Map<string, string>();
  return {
    get: (key: string) => values.get(key) ?? null,
    set: (key: string, value: string) => void values.set(key, value),
    remove: (key: string) => void values.delete(key),
  };
};

test('a TV plays each adhan once, silences other sounds meanwhile, and chimes before the iqamah', () => {
  let time = Number(dhuhr) - 50_000;
  let launch = (_: object) => {};
  let tick = () => {};
  const alarms: Date[] = [];
  const due: string[] = [];
  const platform: SchedulerPlatform = {
    clock: { now: () => new Date(time) },
    store: memory(),
    caps: { canWakeAppAtTime: true },
    alarms: { clearAll: () => void alarms.splice(0), add: (at) => void alarms.push(at) },
    timers: {
      set: (run) => {
        tick = run;
      },
      clear: () => {},
    },
    lifecycle: {
      onLaunchData: (notify) => {
        launch = notify;
      },
      onVisible: () => {},
    },
  };
  const scheduler = new AdhanScheduler(platform, {
    settings: () => settings,
    log: () => {},
    onTick: () => {},
    onDue: ({ key }, source) => due.push(`${key} ${source}`) > 0,
  });
  scheduler.start();
  expect(Number(alarms[0])).toBe(Number(dhuhr));
  launch({ prayer: 'dhuhr', key: '2026-05-10:dhuhr' });
  time = Number(dhuhr) + 200;
  tick();
  expect(due).toEqual(['2026-05-10:dhuhr alarm']);
  const at = scheduler.testIn(2);
  expect(Number(at)).toBe(Number(dhuhr) + 3 * MINUTE);
  time = Number(at) + 200;
  tick(); // so late that it counts as a sleep
  expect(due.at(-1)).toBe(`test:${Number(at)} resume`);

  const heard: string[] = [];
  let answer = (_: { paused: unknown }) => {};
  const player = new AdhanPlayer(
    {
      media: {
        pauseOthers: (told) => {
          answer = told;
        },
        resumePaused: () => void heard.push('resume'),
      },
      audio: {
        play: (file, on) => {
          heard.push(file);
          on.onEnded();
        },
        stop: () => {},
        position: () => 0,
      },
    },
    () => {},
  );
  const events = { onPlaying: () => {}, onFinished: (outcome: string) => void heard.push(outcome) };
  expect([player.play('dhuhr', events), player.play('dhuhr', events)]).toEqual([true, false]);
  player.stop();
  answer({ paused: 1 }); // too late to play, and what it paused goes on
  player.play('fajr', events, { dua: 'play' });
  answer({ paused: 1 });
  player.endDua();
  expect(heard).toEqual([
    ...['resume', 'stopped', 'resume'],
    ...['audio/adhan-fajr.mp3', 'audio/dua-after-adhan.mp3', 'resume', 'ended'],
  ]);

  const iqamah = { ...settings.masjid.iqamah, dhuhr: { mode: 'after' as const, minutes: 15 } };
  const masjid = { ...settings, masjid: { ...settings.masjid, iqamah, chimeMinutes: 10 as const } };
  const chime = new IqamahChime(memory());
  const dueAt = (minutes: number) => chime.due(new Date(Number(dhuhr) + minutes * MINUTE), masjid);
  expect([4, 5, 7, 7.01].map((minutes) => dueAt(minutes)?.prayer)).toEqual([
    undefined,
    'dhuhr',
    'dhuhr',
    undefined,
  ]);
  const event = dueAt(5);
  if (event) chime.played(event, dhuhr, 'Africa/Cairo');
  expect(dueAt(6)).toBeNull();
});

test("a TV's settings list its last adhans, and say why it can't open for one", () => {
  const i18n = createI18n();
  const at = (day: number, hour: number) => new Date(2026, 4, day, hour);
  const adhan = (key: string, day: number, hour: number) => ({
    key,
    prayer: 'asr' as const,
    at: at(day, hour),
  });
  const view = lastAdhansView(
    {
      record: [
        { key: 'a', prayer: 'fajr', outcome: 'played', muted: true, at: +at(10, 5) },
        { key: 'b', prayer: 'dhuhr', outcome: 'stopped', at: +at(10, 13) },
      ],
      due: [adhan('b', 10, 13), adhan('c', 10, 17), adhan('d', 9, 17), adhan('e', 8, 17)],
      played: ['b', 'd', 'e'],
      since: +at(9, 0),
      now: at(10, 18),
    },
    i18n,
  );
  expect(view.lines).toEqual([
    'Asr · not played 5:00 PM',
    'Dhuhr · stopped 1:00 PM',
    'Fajr · played 5:00 AM, the TV was muted',
    'Sat Asr · began 5:00 PM, end not heard',
    'Fri Asr · played 5:00 PM',
  ]);
  expect(view.help).toContain(view.lines.join('; '));
  const none = { record: [], due: [], played: [], since: 0, now: at(10, 18) };
  expect(lastAdhansView(none, i18n).value).toBe('None yet');

  const fix = (overlayAllowed: boolean, canOpenAlarms: boolean) =>
    wakeNoticeView({ canWake: false, android: { overlayAllowed, canOpenAlarms } }, i18n)?.fix;
  expect([fix(false, true), fix(true, true), fix(true, false)]).toEqual(['overlay', 'alarms', undefined]);
  expect(wakeNoticeView({ canWake: false }, i18n)?.value).toBe('Only while Velmo is open');
  expect(wakeNoticeView({ canWake: true }, i18n)).toBeNull();
});
