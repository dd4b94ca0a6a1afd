import { expect, test } from 'vitest';
import { defaultSettings, type Settings } from '@/core/document/document';
import { openStoredDocument } from '@/core/document/stored-document';
import { fakeAudio } from '@/core/player/fake-audio';
import { IDLE_PLAYER_STATE, type PlayerState } from '@/core/player/state';
import { SURAHS } from '@/core/quran/surahs';
import { type AyahRef, nearestAyah, pageOf } from '@/core/quran/units';
import { playingAyah } from './follow';
import { ReaderNavigator } from './navigator';
import { paramsFor, sameAyah } from './params';

/** How many ayahs are on the screen at once. */
const SEEN = 3;

/** The same numbers from 0 to 1 in each run. */
function numbers(seed: number) {
  let last = seed;
  return () => {
    last = (last * 48271) % 2147483647;
    return last / 2147483647;
  };
}

/** A reader with a screen and a player, moved by hand. */
function app(random: () => number) {
  const stage = fakeAudio(() => 0);
  const settings = openStoredDocument<Settings>({
    load: defaultSettings,
    blank: defaultSettings,
    save: () => true,
  });
  const below = (end: number) => Math.floor(end * random());
  let player: PlayerState = IDLE_PLAYER_STATE;
  let notify = () => {};
  const hear = (change: Partial<PlayerState>) => {
    player = { ...player, ...change };
    notify();
  };
  const ports = {
    settings,
    player: {
      read: () => player,
      subscribe: (listener: () => void) => {
        notify = listener;
        return () => {};
      },
      play: (surah: number, ayah: number) => hear({ status: 'playing', surah, ayah }),
      seekAyah: (ayah: number) => hear({ ayah }),
    },
    timers: stage.timers,
    now: stage.now,
    hapticTick: () => {},
    keepsBars: () => false,
    lastJump: { from: null },
  };

  let close = () => {};
  let { reader } = new ReaderNavigator(ports, { n: '1' });
  /** The first ayah on the screen, verse by verse. */
  let top = 1;
  let anchor = -1;
  let byHand = false;
  let heard: AyahRef | null = null;
  const open = () => {
    close();
    reader = new ReaderNavigator(ports, paramsFor(settings.read().quran.resume ?? { surah: 2, ayah: 40 }))
      .reader;
    anchor = -1;
    close = reader.attach();
    reader.registerScroll(() => reader.state.mode === 'verse' && byHand && reader.settle(stands()));
  };
  const count = () => SURAHS[reader.state.place.surah - 1].ayahs;
  const isSeen = ({ surah, ayah }: AyahRef) =>
    surah === reader.state.place.surah && ayah >= top && ayah < top + SEEN;
  const stands = () =>
    isSeen(reader.state.cursor) ? reader.state.cursor : { surah: reader.state.place.surah, ayah: top };
  const scroll = (to: number, far = false) => {
    if (reader.state.mode === 'page') return;
    top = Math.min(Math.max(1, to), count());
    byHand = true;
    reader.settle(far ? { surah: reader.state.place.surah, ayah: top } : stands(), far);
  };
  /** Does what the list does: starts again where the reader jumps, and follows the recitation. */
  const draw = () => {
    const { state } = reader;
    const next = state.followState === 'along' ? playingAyah(player) : null;
    if (state.anchor.n !== anchor) {
      [anchor, top, byHand] = [state.anchor.n, state.anchor.ayah, false];
    } else if (next && !sameAyah(next, heard) && !isSeen(next)) {
      [top, byHand] = [next.ayah, false];
    }
    heard = next;
  };

  const steps = {
    read: () => scroll(top + below(4)),
    readBack: () => scroll(top - below(4)),
    leap: () => scroll(1 + below(count()), true),
    goTo: () => reader.goTo(nearestAyah(1 + below(114), 1 + below(286))),
    nextSurah: () => reader.openSurah(reader.state.place.surah + 1),
    mode: () => reader.setMode(random() < 0.5 ? 'page' : 'verse'),
    turn: () => reader.state.mode === 'page' && reader.turnToPage(reader.state.page + below(5) - 2),
    tap: () =>
      reader.state.mode === 'verse' &&
      reader.chooseAyah(nearestAyah(reader.state.place.surah, top + below(SEEN))),
    play: () => reader.playFrom(reader.state.place),
    hearOn: () => player.status === 'playing' && hear(nearestAyah(player.surah, player.ayah + 1)),
    pause: () => player.status === 'playing' && hear({ status: 'paused' }),
    resume: () => player.status === 'paused' && hear({ status: 'playing' }),
    toHeard: () =>
      reader.state.followState === 'left' && player.status === 'playing' && reader.backToPlaying(),
    step: () => player.status === 'paused' && reader.toAyah(reader.state.place.ayah + 1),
    stop: () => hear(IDLE_PLAYER_STATE),
    openAgain: open,
  };
  open();
  draw();
  return {
    steps,
    take: (name: keyof typeof steps) => {
      steps[name]();
      draw();
      stage.advance(1000);
    },
    /** Whether the stored place is on the screen, or on a later page while the user looks back. */
    isKept: () => {
      const place = settings.read().quran.resume;
      const { mode, page, followState } = reader.state;
      if (!place) return true;
      if (mode === 'page') return pageOf(place.surah, place.ayah) >= page;
      // For a moment, the user may look ahead of the playing ayah.
      const looksAhead = byHand && followState === 'along' && player.status === 'playing';
      return isSeen(place) || (looksAhead && sameAyah(place, player));
    },
  };
}

test('whatever the user does, the stored place is the ayah on the screen', () => {
  const random = numbers(7);
  const { steps, take, isKept } = app(random);
  const names = Object.keys(steps) as (keyof typeof steps)[];
  const taken: string[] = [];
  for (let at = 0; at < 20_000; at++) {
    const name = names[Math.floor(names.length * random())];
    taken.push(name);
    take(name);
    if (!isKept()) expect.fail(`lost after ${taken.slice(-8).join(', ')}`);
  }
});
