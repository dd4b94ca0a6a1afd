import { describe, expect, test } from 'vitest';
import { defaultSettings, type Settings, withQuran } from '@/core/document/document';
import { planSittings } from '@/core/document/plan';
import type { OwnPlan, PacedPlan } from '@/core/document/reading';
import { openStoredDocument } from '@/core/document/stored-document';
import { withActiveReading } from '@/core/document/updaters';
import { fakeAudio } from '@/core/player/fake-audio';
import { IDLE_PLAYER_STATE, type PlayerState } from '@/core/player/state';
import { pageStart } from '@/core/quran/pages';
import { AYAH_COUNT, ayahIndex, PAGE_STARTS } from '@/core/quran/units';
import { ReaderNavigator } from './navigator';
import { fromParams, openedFrom, type ReaderParams, reciteLink } from './params';
import type { Reader } from './reader';

/** A reader with settings in memory, and a player that only records what it is asked to do. */
function opened(
  params: ReaderParams,
  quran: Partial<Settings['quran']> = {},
  { inPane = false, heard = IDLE_PLAYER_STATE, lastJump = { from: null }, keepsBars = false } = {},
) {
  const stage = fakeAudio(() => 0);
  const writes: string[] = [];
  const settings = openStoredDocument<Settings>({
    load: () => withQuran(defaultSettings(), quran),
    blank: defaultSettings,
    save: ({ quran: { resume } }) => {
      writes.push(`${resume?.surah}:${resume?.ayah}`);
      return true;
    },
  });
  const asked: string[] = [];
  let notify = () => {};
  const navigator = new ReaderNavigator(
    {
      settings,
      player: {
        read: () => heard,
        subscribe: (listener) => {
          notify = listener;
          return () => {};
        },
        play: (surah, ayah, { stopAfter }) => void asked.push(`play ${surah}:${ayah} to ${stopAfter}`),
        seekAyah: (ayah) => void asked.push(`seek ${ayah}`),
      },
      timers: stage.timers,
      now: stage.now,
      hapticTick: () => {},
      keepsBars: () => keepsBars,
      lastJump,
    },
    params,
    inPane,
  );
  const { reader } = navigator;
  reader.attach();
  const hear = (surah: number, ayah: number, more: Partial<PlayerState> = {}) => {
    heard = { ...IDLE_PLAYER_STATE, status: 'playing', surah, ayah, ...more };
    notify();
  };
  return { reader, navigator, settings, writes, asked, hear, wait: stage.advance };
}

const at = ({ reader }: ReturnType<typeof opened>) =>
  `${reader.state.place.surah}:${reader.state.place.ayah}`;

test.each([
  [{ n: 'abc' }, 1, 1],
  [{ n: '-5' }, 1, 1],
  [{ n: '200' }, 114, 1],
  [{ n: '018' }, 18, 30],
  [{ n: '1', ayah: '999' }, 1, 7],
])('%o opens a place that exists', (params, surah, ayah) =>
  expect(fromParams(params, { surah: 18, ayah: 30 })).toEqual({ surah, ayah }),
);

test('a link is read strictly', () => {
  expect(reciteLink('velmo:///surah/18/?ayah=3&x&=1&ayah=10&from=ayah%2Dof%2Dday&play=%#top')).toEqual({
    n: '18',
    ayah: '10',
    from: 'ayah-of-day',
  });
  for (const link of ['velmo://surah/x', 'velmo://page/3', 'https://surah/3', 'velmo://surah/3/4'])
    expect(reciteLink(link)).toBeNull();
  expect(openedFrom('nobody')).toBe('reading');
});

test('the reading place is kept at once, then at most once a second, and on leaving', () => {
  const open = opened({ n: '2' });
  expect(open.writes).toEqual([]); // a mere opening is no reading
  open.reader.settle({ surah: 2, ayah: 5 });
  open.wait(300);
  open.reader.settle({ surah: 2, ayah: 6 });
  open.reader.settle({ surah: 2, ayah: 7 });
  expect(open.writes).toEqual(['2:5']);
  open.wait(700);
  expect(open.writes).toEqual(['2:5', '2:7']);
  open.reader.settle({ surah: 2, ayah: 9 });
  open.reader.focus(false);
  expect(open.writes).toEqual(['2:5', '2:7', '2:9']);
});

test('a visit and a playlist don’t move the stored place until the user reads on from there', () => {
  const open = opened({ n: '97', ayah: '1', from: 'ramadan' }, { resume: { surah: 2, ayah: 40 } });
  open.reader.settle({ surah: 97, ayah: 3 });
  open.wait(2000);
  expect(open.writes).toEqual([]);
  open.reader.readOnFromHere();
  expect(open.writes).toEqual(['97:3']);
  const queue = { id: 'night', label: '', index: 0, count: 1 };
  open.hear(97, 4, { queue });
  open.wait(2000);
  expect(open.writes).toEqual(['97:3']);
  open.hear(97, 4, { queue, status: 'paused' });
  open.reader.settle({ surah: 97, ayah: 2 }); // the user's own scroll counts, even with a paused playlist
  open.wait(2000);
  expect(open.writes).toEqual(['97:3', '97:2']);
});

test('during a visit the route keeps the ayah, which is stored nowhere else', () => {
  const open = opened({ n: '18', ayah: '10', from: 'saved' }, { resume: { surah: 2, ayah: 40 } });
  open.reader.settle({ surah: 18, ayah: 12 });
  expect(open.navigator.routeUpdate()).toBeNull();
  open.reader.readOnFromHere();
  expect(open.navigator.routeUpdate()).toEqual({ n: '18' });
});

test('a reader that opens elsewhere offers the way back to the stored place', () => {
  const resume = { surah: 2, ayah: 40 };
  const open = opened({ n: '67', ayah: '1' }, { resume });
  open.reader.settle({ surah: 67, ayah: 3 });
  expect(open.reader.state.before).toEqual(resume);
  expect(opened({ n: '2', ayah: '40' }, { resume }).reader.state.before).toBeNull();
});

test('after a look at another ayah the next reader still offers the way back', () => {
  const before = { surah: 18, ayah: 60 };
  const lastJump = { from: null };
  opened({ n: '18', ayah: '60' }, { resume: before }, { lastJump }).reader.goTo({ surah: 2, ayah: 255 });
  const next = opened({ n: '2', ayah: '255' }, { resume: { surah: 2, ayah: 255 } }, { lastJump });
  expect(next.reader.state.before).toEqual(before);
});

test('reading goes on from the shown page, not from an ayah chosen on another page', () => {
  const open = opened(
    { n: '18', ayah: '20', mode: 'page', from: 'kahf' },
    { resume: { surah: 2, ayah: 40 } },
  );
  open.reader.turnToPage(294);
  open.reader.readOnFromHere();
  expect(open.writes).toEqual(['18:5']);
  open.reader.setMode('verse');
  expect(at(open)).toBe('18:5');
});

test('verse by verse, too, `thePage` is the page of the shown ayah', () => {
  const { reader } = opened({ n: '2', ayah: '1', mode: 'verse' });
  reader.toAyah(255);
  expect(reader.thePage()).toBe(42);
});

test('turning forward moves the stored place, turning back doesn’t', () => {
  const { surah, ayah } = pageStart(10);
  const open = opened({ n: String(surah), ayah: String(ayah), mode: 'page' });
  open.reader.turnToPage(8);
  expect(open.writes).toEqual([]);
  expect(open.reader.state.cursor).toEqual(pageStart(10));
  open.reader.turnToPage(12);
  expect(open.reader.state.place).toEqual(pageStart(12));
  expect(open.writes).toHaveLength(1);
  open.reader.turnToPage(9);
  open.reader.setMode('verse');
  expect(open.reader.state.place).toEqual(pageStart(12));
  expect(open.settings.read().quran.readMode).toBe('verse');
  open.reader.turnToPage(9999);
  expect(open.reader.state.page).toBe(604);
});

test('a khatmah ends on the last page: after as long a stay as on the page before, or when the user leaves it', () => {
  const plan: OwnPlan = {
    kind: 'own',
    reading: 'r1',
    when: 'any',
    startDay: 0,
    startIdx: 0,
    pos: ayahIndex(...PAGE_STARTS[601]),
    remind: false,
    log: [],
  };
  const ayahsLeft = ({ settings }: ReturnType<typeof opened>) =>
    AYAH_COUNT - settings.read().quran.plans[0].pos;
  const lastTurn = (two = false) => {
    const open = opened({ n: '106', mode: 'page' }, { plans: [plan] });
    open.reader.showPages(two, two);
    open.wait(40_000);
    open.reader.turnToPage(two ? 603 : 604);
    return open;
  };
  const staying = lastTurn();
  staying.wait(39_000);
  expect(ayahsLeft(staying)).toBe(15);
  staying.wait(1000);
  expect([ayahsLeft(staying), staying.settings.read().quran.resume]).toEqual([0, pageStart(604)]);

  const glancing = lastTurn(); // only to finish the page before
  glancing.wait(2000);
  glancing.reader.focus(false);
  glancing.wait(60_000);
  glancing.reader.show(false); // the phone is locked while another screen covers the reader
  expect(ayahsLeft(glancing)).toBe(15);

  const leaving = lastTurn(true);
  leaving.wait(20_000);
  leaving.reader.openSurah(1); // the next khatmah
  expect([ayahsLeft(leaving), at(leaving)]).toEqual([0, '1:1']);
});

describe('with a page a day', () => {
  const first = ayahIndex(2, 30);
  const openWith = (...after: PacedPlan['after']) => {
    const plan: PacedPlan = {
      kind: 'paced',
      reading: 'r1',
      goal: 'page',
      days: 604,
      after,
      startDay: 0,
      startIdx: first,
      pos: first,
      today: { day: 0, from: first, to: ayahIndex(2, 37), pages: 1 },
      hist: [],
      remind: false,
    };
    const open = opened({ n: '2', ayah: '30', mode: 'page' }, { plans: [plan] });
    return { ...open, readTo: () => open.settings.read().quran.plans[0].pos };
  };

  test('it counts once it was read, but not on a phone on its side, which shows only a part of it', () => {
    const readTo = (scrolls: boolean) => {
      const { reader, readTo, wait } = openWith('fajr');
      reader.showPages(false, false, scrolls);
      wait(120_000);
      reader.focus(false);
      return readTo();
    };
    expect([readTo(false), readTo(true)]).toEqual([ayahIndex(2, 38), first]);
  });

  test('each of its sittings counts by itself, also if the reader stays open and the user reads slowly', () => {
    const { reader, readTo, wait, settings } = openWith('fajr', 'dhuhr', 'asr');
    const ends = planSittings(settings.read().quran.plans[0] as PacedPlan).map(({ to, words }) => {
      reader.show(true);
      wait((words / 35) * 60_000 + 25_000);
      reader.show(false); // the phone is locked
      const read = readTo();
      wait(3 * 3_600_000);
      return [read, to + 1];
    });
    for (const [read, end] of ends) expect(read).toBe(end);
    expect(ends).toHaveLength(3);
  });
});

test('the pages follow the recitation until the user turns away from it', () => {
  const open = opened({ n: '2', ayah: '6', mode: 'page' });
  open.reader.showPages(true, true);
  open.hear(2, 6); // on page 3
  open.hear(2, 17); // on page 4, its neighbour
  expect(open.reader.state).toMatchObject({ page: 3, cursor: { surah: 2, ayah: 17 } });
  open.hear(2, 25);
  expect(open.reader.state.page).toBe(5);
  open.reader.turnToPage(20);
  open.hear(2, 30);
  expect(open.reader.state.page).toBe(20);
  open.reader.turnToPage(5);
  open.hear(2, 31);
  expect(open.reader.state.cursor).toEqual({ surah: 2, ayah: 31 });
  open.reader.chooseAyah({ surah: 2, ayah: 40 });
  expect(open.asked).toEqual(['seek 40']);
});

test('the reader follows the player to the next surah, also if that one loads slowly', () => {
  const open = opened({ n: '112' });
  open.hear(112, 4);
  open.hear(112, 4, { status: 'ended' });
  open.hear(113, 1);
  expect(at(open)).toBe('113:1');
});

test('a surah that is started while another one plays is followed once it plays, not before', () => {
  const open = opened({ n: '20', ayah: '5' });
  open.hear(55, 1);
  open.reader.playFrom({ surah: 20, ayah: 5 });
  open.hear(55, 2);
  expect(at(open)).toBe('20:5');
  open.hear(20, 5);
  open.hear(20, 6);
  expect(at(open)).toBe('20:6');
});

test('a reader that opens away from the playing ayah of the same surah stays there', () => {
  const heard = { ...IDLE_PLAYER_STATE, status: 'playing', surah: 2, ayah: 40 } as const;
  const near = opened({ n: '2', ayah: '39' }, {}, { heard });
  const away = opened({ n: '2', ayah: '30' }, {}, { heard });
  for (const open of [near, away]) open.hear(2, 41);
  away.reader.toAyah(42); // the step buttons of the player's bar
  expect([at(near), at(away)]).toEqual(['2:41', '2:30']);
  away.reader.chooseAyah({ surah: 2, ayah: 50 });
  away.hear(2, 51);
  expect(at(away)).toBe('2:51');
});

test.each<[string, (reader: Reader) => void, string]>([
  ['a jump', (reader) => reader.goTo({ surah: 2, ayah: 255 }), '2:255'],
  ['the next surah', (reader) => reader.openSurah(3), '3:1'],
  ['a leap through the surah', (reader) => reader.settle({ surah: 2, ayah: 200 }, true), '2:200'],
])('%s leaves the recitation, and the user can go back to it', (_, leave, there) => {
  const open = opened({ n: '2', ayah: '10' });
  const later = (surah: number, ayah: number, more?: Partial<PlayerState>) => {
    open.hear(surah, ayah, more);
    open.wait(1000);
    return [at(open), open.writes.at(-1)];
  };
  expect(later(2, 11)).toEqual(['2:11', '2:11']);
  leave(open.reader);
  expect(later(2, 12)).toEqual([there, there]);
  expect(later(2, 12, { status: 'paused' })).toEqual([there, there]);
  expect(later(2, 13)).toEqual([there, there]);
  expect(open.reader.state.followState).toBe('left');

  // The user reads on by scrolling while something else plays.
  const { surah, ayah } = open.reader.state.place;
  open.reader.settle({ surah, ayah: ayah + 3 });
  expect(later(2, 14)[1]).toBe(`${surah}:${ayah + 3}`);

  open.reader.backToPlaying();
  expect(later(2, 15)).toEqual(['2:15', '2:15']);
});

test('after a pause the place is the ayah on the screen, and a recitation that goes on elsewhere doesn’t move it', () => {
  const open = opened({ n: '36', ayah: '3' });
  let screen = { surah: 36, ayah: 3 };
  open.reader.registerScroll(() => open.reader.settle(screen));
  open.hear(36, 3);
  open.hear(36, 4);
  screen = { surah: 36, ayah: 9 }; // scrolled ahead of the playing ayah
  open.reader.settle(screen);
  expect(at(open)).toBe('36:4');
  open.hear(36, 4, { status: 'paused' });
  expect(at(open)).toBe('36:9');

  screen = { surah: 36, ayah: 33 };
  open.reader.settle(screen);
  open.reader.toAyah(34); // the next ayah
  expect(at(open)).toBe('36:34');
  screen = { surah: 36, ayah: 34 };
  open.hear(36, 4); // by the headphones
  open.hear(36, 5);
  open.wait(1000);
  expect([at(open), open.writes.at(-1), open.reader.state.followState]).toEqual(['36:34', '36:34', 'left']);
});

test('after a jump the reader follows again when the recitation reaches the shown ayah, not before', () => {
  const open = opened({ n: '112', ayah: '1' });
  open.hear(112, 1);
  open.reader.openSurah(113);
  open.reader.settle({ surah: 113, ayah: 3 });
  const places = [
    [112, 4],
    [113, 1],
    [113, 2],
    [113, 3],
    [113, 4],
  ].map(([surah, ayah]) => {
    open.hear(surah, ayah);
    return at(open);
  });
  expect(places).toEqual(['113:3', '113:3', '113:3', '113:3', '113:4']);
});

test('a scroll that ends after a jump to another surah is ignored', () => {
  const open = opened({ n: '2', ayah: '270' });
  open.reader.goTo({ surah: 18, ayah: 10 });
  open.reader.settle({ surah: 2, ayah: 219 });
  open.wait(2000);
  expect(open.writes).toEqual(['18:10']);
});

test('hidden bars come back by any tap; a tap on the chosen ayah hides them, unless the screen is read out', () => {
  const { reader } = opened({ n: '2', ayah: '5' });
  reader.tap({ surah: 2, ayah: 5 }, false);
  expect(reader.state.barsShown).toBe(false);
  reader.tap({ surah: 2, ayah: 9 }, true);
  expect(reader.state).toMatchObject({ barsShown: true, cursor: { ayah: 5 } });
  expect(reader.tap({ surah: 2, ayah: 9 }, true).more).toBe(true);
  expect(reader.state.cursor.ayah).toBe(9);
  reader.hold({ surah: 2, ayah: 9 });
  reader.open(null);
  expect(reader.state).toMatchObject({ selected: '', sheet: null });

  const { reader: byEar } = opened({ n: '2', ayah: '5' }, {}, { keepsBars: true });
  byEar.tap({ surah: 2, ayah: 5 }, false);
  expect(byEar.state.barsShown).toBe(true);
});

test('a recitation waits for the text, and the same link plays once in two seconds', () => {
  const params = { n: '97', ayah: '1', play: '1', from: 'ayah-of-day' };
  const open = opened(params);
  open.navigator.onTextReady();
  open.navigator.onTextReady();
  expect(open.asked).toEqual(['play 97:1 to 5']);
  const link = 'velmo://surah/97?ayah=1&play=1&from=ayah-of-day';
  open.navigator.onLinkOpen(link, params);
  open.navigator.onLinkOpen(link, params);
  expect(open.asked).toHaveLength(2);
  open.wait(2000);
  open.navigator.onLinkOpen(link, params);
  expect(open.asked).toHaveLength(3);
});

test('the route drops an ayah that was left, and the reader ignores its own changes to the route', () => {
  const open = opened({ n: '2', ayah: '285', play: '1' });
  expect(open.navigator.routeUpdate()).toBeNull();
  open.reader.settle({ surah: 2, ayah: 286 });
  expect(open.navigator.routeUpdate()).toEqual({ n: '2' });
  open.reader.openSurah(3);
  expect(open.navigator.routeUpdate()).toEqual({ n: '3' });
  expect(open.navigator.routeUpdate()).toBeNull();
  open.reader.settle({ surah: 3, ayah: 4 });
  open.navigator.onRouteChange({ n: '3' });
  expect(at(open)).toBe('3:4');
  open.navigator.onRouteChange({ n: '18', ayah: '10' });
  expect(at(open)).toBe('18:10');
});

test('after a look at the pages before its surah the route still leads to the stored place', () => {
  const open = opened({ n: '2', ayah: '285', mode: 'page' });
  open.reader.turnToPage(50);
  expect([open.writes.at(-1), open.navigator.routeUpdate()]).toEqual(['3:1', { n: '3' }]);
  open.reader.turnToPage(49);
  expect([at(open), open.navigator.routeUpdate()]).toEqual(['2:283', null]);
});

test('beside the list the reader follows the stored place, but not its own writes', () => {
  const open = opened({ n: '2', ayah: '1' }, {}, { inPane: true });
  open.reader.settle({ surah: 2, ayah: 7 });
  open.wait(1000);
  open.reader.settle({ surah: 2, ayah: 9 });
  open.navigator.onPaneChange({ n: '2', ayah: '7', keep: 'late' });
  expect(at(open)).toBe('2:9');
  open.navigator.onPaneChange({ n: '2', ayah: '70', keep: 'late' });
  expect(at(open)).toBe('2:70');
  open.navigator.onPaneChange({ n: '36', from: 'saved' });
  expect(open.navigator.wholeAsk()).toEqual({ n: '36', ayah: '1', from: 'saved' });
});

test('each reading keeps its own place if another one becomes active during a scroll', () => {
  const readings = [
    { id: 'r1', name: 'Mine', color: 'gold' as const, surah: 2, ayah: 255 },
    { id: 'r2', name: 'Ours', color: 'gold' as const, surah: 18, ayah: 1 },
  ];
  const { navigator, reader, settings } = opened({ n: '18' }, { readings, reading: 'r2' }, { inPane: true });
  const places = () => settings.read().quran.readings.map(({ surah, ayah }) => `${surah}:${ayah}`);
  reader.settle({ surah: 18, ayah: 5 }, true);
  settings.update((now) => withActiveReading(now, 'r1'));
  reader.registerScroll(() => reader.settle({ surah: 18, ayah: 9 }, true)); // it glides on
  reader.focus(false);
  expect(places()).toEqual(['2:255', '18:9']);
  expect(settings.read().quran.resume).toMatchObject({ surah: 2, ayah: 255 });

  navigator.onPaneChange({ n: '2', ayah: '255', keep: '1' });
  reader.settle({ surah: 2, ayah: 257 });
  reader.focus(false);
  expect(places()).toEqual(['2:257', '18:9']);
});
