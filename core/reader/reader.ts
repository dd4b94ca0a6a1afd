import type { Settings } from '@/core/document/document';
import { log } from '@/core/document/log';
import { PLAN_SITTING_MERGE_MS, planPageEnd } from '@/core/document/plan';
import { noteKey } from '@/core/document/reading';
import type { StoredDocument } from '@/core/document/stored-document';
import type { ReadMode } from '@/core/document/terms';
import { withActiveReadingMoved, withReadUpTo, withStay } from '@/core/document/updaters';
import type { TimersPort } from '@/core/player/ports';
import { isActive, type PlayerState } from '@/core/player/state';
import { clampPage, pageStart, spreadPages } from '@/core/quran/pages';
import {
  AYAH_COUNT,
  type AyahRef,
  ayahAt,
  ayahIndex,
  nearestAyah,
  PAGE_COUNT,
  pageOf,
} from '@/core/quran/units';
import { Subscribers } from '@/core/subscribers';
import { followStateAfterMove, followUpdate, playerAyah, playingAyah } from './follow';
import { ModeChoice } from './mode-choice';
import { isPlayingElsewhere, sameAyah } from './params';
import { PlaceWriter } from './place-writer';
import type { FollowState, ReaderSheet, ReaderState } from './state';
import { Stay } from './stay';
import { type TapAct, tapAct } from './taps';

export type ReaderPorts = {
  settings: Pick<StoredDocument<Settings>, 'read' | 'update' | 'subscribe'>;
  player: {
    read: () => PlayerState;
    subscribe: (notify: () => void) => () => void;
    play: (surah: number, ayah: number, how: { stopAfter: number; apart: boolean }) => void;
    seekAyah: (ayah: number) => void;
  };
  timers: TimersPort;
  now: () => number;
  /** Gives a short haptic tick if the user has haptics on. */
  hapticTick: () => void;
  /** Whether a tap hides no bars, as with a screen reader: nothing would tell its user that their buttons are gone. */
  keepsBars: () => boolean;
  /** Where the last jump in any reader started, so that the next reader still offers the way back. */
  lastJump: { from: AyahRef | null };
};

export type Opening = {
  place: AyahRef;
  /** Null for the mode of the settings. */
  mode: ReadMode | null;
  visit: boolean;
  /** Playback starts at `place`. */
  plays: boolean;
  /** The stored reading place. */
  resume: AyahRef | null;
};

type Jump = {
  mode?: ReadMode;
  visit?: boolean;
  /** For jumps that the user didn't choose: `before` and `followState` stay as they are. */
  keepsFollowing?: boolean;
};

/** The state of one reader screen. Follows the player and stores the reading place. */
export class Reader {
  state: ReaderState;
  private readonly subscribers = new Subscribers();
  private readonly modeChoice: ModeChoice;
  private readonly placeWriter: PlaceWriter;
  private readonly stay: Stay;
  private focused = true;
  /** No other screen covers the reader, and the app is in the foreground. */
  private isShown = true;
  /** When the user last left the reader. */
  private leftAt = 0;
  private showsTwoPages = false;
  private pageScrolls = false;
  /** The `noteKey` of the ayah that played last, or "". */
  private lastHeardKey = '';
  /** The surah that the user started while another one was playing, or 0. */
  private awaitedSurah = 0;
  /** Ends a running scroll, so that `place` is up to date. */
  private endScroll = () => {};
  /** The last ayah that the list of verses shows to its end. */
  private lastSeen = () => 0;

  constructor(
    private readonly ports: ReaderPorts,
    { place, mode, visit, plays, resume }: Opening,
  ) {
    this.modeChoice = new ModeChoice(ports.settings, mode);
    this.placeWriter = new PlaceWriter(ports);
    this.stay = new Stay(ports, (ms) => this.countShown(ms));
    const before = resume && !sameAyah(resume, place) ? resume : ports.lastJump.from;
    this.state = {
      place,
      page: pageOf(place.surah, place.ayah),
      mode: this.modeChoice.current(),
      cursor: place,
      selected: '',
      before: before && !sameAyah(before, place) ? { surah: before.surah, ayah: before.ayah } : null,
      followState: !plays && isPlayingElsewhere(this.playerAyah(), place) ? 'apart' : 'free',
      anchor: { ayah: place.ayah, n: 0 },
      sheet: null,
      visit,
      barsShown: true,
      zoomed: false,
    };
    ports.lastJump.from = this.state.before;
  }

  read = () => this.state;

  subscribe = this.subscribers.add;

  /** Follows the settings and the player until the returned function is called. */
  attach = () => {
    const stops = [
      this.ports.settings.subscribe(() => this.setMode(this.modeChoice.current())),
      this.ports.player.subscribe(() => this.followPlayer()),
    ];
    return () => {
      for (const stop of stops) stop();
      this.placeWriter.flush();
    };
  };

  /**
   * Registers the list of verses: how to end a running scroll, and the last ayah that it shows to its end. After a scroll
   * the list calls `settle`, so that the place is up to date.
   */
  registerScroll = (endScroll: () => void, lastSeen = () => 0) => {
    this.endScroll = endScroll;
    this.lastSeen = lastSeen;
    return () => {
      this.stay.end(); // while the list can still be measured
      if (this.endScroll !== endScroll) return;
      this.endScroll = () => {};
      this.lastSeen = () => 0;
    };
  };

  // Moving

  jumpTo = (place: AyahRef, { mode = this.state.mode, visit, keepsFollowing = false }: Jump = {}) => {
    log('reader-jump', { ...place, mode });
    this.endScroll();
    if (!keepsFollowing) this.stay.end();
    const { place: here, anchor, before } = this.state;
    if (mode !== this.state.mode) {
      this.set({ mode, barsShown: true });
      this.modeChoice.choose(mode);
    }
    this.set({
      visit: visit ?? this.state.visit,
      place,
      cursor: place,
      selected: '',
      before: keepsFollowing || sameAyah(place, here) ? before : here,
      ...(!keepsFollowing && {
        followState: this.followStateAfterJump(isPlayingElsewhere(this.playerAyah(), place)),
      }),
      ...(mode === 'page'
        ? { page: pageOf(place.surah, place.ayah) }
        : { anchor: { ayah: place.ayah, n: anchor.n + 1 } }),
    });
    this.ports.lastJump.from = this.state.before;
    this.stay.begin();
    this.notePlace(place);
  };

  /** Jumps to a place that the user chose, which ends a visit. */
  goTo = (place: AyahRef, mode?: ReadMode) => this.jumpTo(place, { mode, visit: false });

  openSurah = (surah: number) => this.jumpTo(nearestAyah(surah, 1));

  /** Moves with the step buttons of the player's bar, unless they step through a recitation that the user has left. */
  toAyah = (ayah: number) => {
    const { followState, place } = this.state;
    const away = followState === 'left' || followState === 'apart';
    const { status, surah } = this.ports.player.read();
    if (away && surah === place.surah && (status === 'playing' || status === 'loading')) return;
    this.jumpTo(nearestAyah(place.surah, ayah), { keepsFollowing: true });
  };

  /** Jumps to the ayah that is playing and follows the recitation again. */
  backToPlaying = () => {
    const { surah, ayah } = this.playerAyah() ?? this.state.place;
    this.jumpTo({ surah, ayah });
    this.set({ followState: 'along' });
  };

  setMode = (mode: ReadMode) => {
    if (mode !== this.state.mode) this.jumpTo(this.handPlace(), { mode, keepsFollowing: true });
  };

  /** A turn past the cursor counts as reading and moves the cursor along. A turn back is only a look. */
  turnToPage = (to: number) => {
    const page = clampPage(to);
    const { cursor } = this.state;
    const shown = this.pagesAt(page);
    const heard = this.playerAyah();
    const followState = this.followStateAfterJump(heard !== null && !shown.includes(pageOfAyah(heard)));
    const cursorPage = pageOfAyah(cursor);
    const place = shown.includes(cursorPage) ? cursor : pageStart(page);
    const readOn = !shown.includes(cursorPage) && page > cursorPage;
    this.stay.end();
    this.set({ page, place, followState, selected: '', ...(readOn && { cursor: place }) });
    if (readOn) this.notePlace(place);
    this.stay.begin(shown.includes(PAGE_COUNT));
  };

  /** The user's scroll through the verses ended at `place`. `far`: they used the fast scroller. */
  settle = (place: AyahRef, far = false) => {
    const { place: here } = this.state;
    if (place.surah !== here.surah) return;
    const elsewhere = isPlayingElsewhere(this.playerAyah(), place);
    if (far) this.set({ followState: this.followStateAfterJump(elsewhere) });
    const { followState } = this.state;
    if ((followState === 'along' && this.playingAyah()) || sameAyah(place, here)) return;
    // When the recitation goes on after a pause, it must not take the user back from here.
    if (this.ports.player.read().status === 'paused')
      this.set({ followState: followStateAfterMove(followState, elsewhere) });
    this.set({ place });
    this.notePlace(place);
  };

  // Touching

  /** Null for a tap beside the ayahs. */
  tap = (ayah: AyahRef | null, asksMore: boolean): TapAct => {
    const { barsShown, cursor } = this.state;
    const act = tapAct({
      barsShown,
      onAyah: ayah !== null,
      isCurrent: ayah !== null && (sameAyah(ayah, cursor) || sameAyah(ayah, this.playingAyah())),
      asksMore,
    });
    if (act.choose && ayah) this.chooseAyah(ayah);
    if (act.bars === 'show' || (act.bars === 'hide' && !this.ports.keepsBars()))
      this.set({ barsShown: act.bars === 'show' });
    return act;
  };

  /** Moves the cursor to an ayah. The player jumps there too if it is in that surah. */
  chooseAyah = (place: AyahRef) => {
    this.set({ place, cursor: place });
    const { status, surah } = this.ports.player.read();
    if (surah === place.surah && (status === 'playing' || status === 'paused')) {
      this.set({ followState: 'along' });
      this.ports.player.seekAyah(place.ayah);
    }
    this.notePlace(place);
  };

  /** Opens the sheet of an ayah. */
  hold = ({ surah, ayah }: AyahRef) => {
    this.open({ kind: 'ayah', surah, ayah });
    this.set({ selected: noteKey(surah, ayah) });
    this.ports.hapticTick();
  };

  /** Opens a sheet. Null closes the open one. */
  open = (sheet: ReaderSheet | null) => this.set({ sheet, ...(!sheet && { selected: '' }) });

  zoom = (zoomed: boolean) => this.set({ zoomed });

  // The recitation

  playFrom = ({ surah, ayah }: AyahRef, stopAfter = 0, apart = false) => {
    const player = this.ports.player.read();
    // The old surah may play on for long while the new one loads, or for good if it can't be loaded.
    this.awaitedSurah = isActive(player) && player.surah !== surah ? surah : 0;
    this.set({ followState: this.awaitedSurah ? 'apart' : 'along' });
    this.ports.player.play(surah, ayah, { stopAfter, apart });
  };

  private followPlayer() {
    const player = this.ports.player.read();
    const playing = this.playingAyah();
    const key = playing ? noteKey(playing.surah, playing.ayah) : '';
    if (key === this.lastHeardKey) return;
    this.lastHeardKey = key;
    // Playback stopped, perhaps while the user was scrolling ahead: that scroll counts from now on.
    if (!playing && player.status !== 'loading') this.endScroll();
    const { awaitedSurah, focused } = this;
    const shown = this.pagesAt(this.state.page);
    const change = followUpdate({ ...this.state, shown, awaitedSurah, focused }, player);
    if (playing?.surah === awaitedSurah) this.awaitedSurah = 0;
    if (change.place || change.followState !== this.state.followState) this.set(change);
    if (change.place || !playing) this.stay.begin();
    if (!change.place) return;
    // A playlist is for listening: it doesn't move the stored reading place.
    if (!player.queue) this.notePlace(change.place);
    this.ports.hapticTick();
  }

  /** After a jump, the reader no longer waits for the surah that the user started. */
  private followStateAfterJump(elsewhere: boolean): FollowState {
    this.awaitedSurah = 0;
    return followStateAfterMove(this.state.followState, elsewhere);
  }

  private playerAyah = () => playerAyah(this.ports.player.read());

  private playingAyah = () => playingAyah(this.ports.player.read());

  // Pages

  /**
   * Shows one page or two. If the window `fits` two, a single page means that the player's bar was opened: then the
   * page with the playing or chosen ayah stays. `scrolls`: the page is higher than the window.
   */
  showPages = (two: boolean, fits: boolean, scrolls = false) => {
    this.pageScrolls = scrolls;
    const closed = this.showsTwoPages && !two && fits;
    const pair = this.pagesAt(this.state.page);
    this.showsTwoPages = two;
    if (closed) this.set({ page: pageWith(pair, this.playingAyah(), this.state.cursor) ?? this.state.page });
  };

  /** The shown page that buttons such as "Bookmark this page" act on. */
  thePage = (): number => {
    const { mode, place, page, cursor } = this.state;
    if (mode === 'verse') return pageOfAyah(place);
    const shown = this.pagesAt(page);
    return pageWith(shown, this.playerAyah(), cursor) ?? shown[0];
  };

  private pagesAt = (page: number) => spreadPages(page, this.showsTwoPages && this.state.mode === 'page');

  // The stored reading place

  /** Ends a visit: the user goes on reading from here. False if that couldn't be saved. */
  readOnFromHere = (): boolean => {
    this.followReading();
    this.endScroll();
    const { place } = this.state;
    const now = new Date(this.ports.now());
    const saved = this.ports.settings.update((all) =>
      withActiveReadingMoved(all, place.surah, place.ayah, now),
    );
    if (saved) this.set({ visit: false, cursor: place });
    return saved;
  };

  focus = (focused: boolean) => {
    this.focused = focused;
    this.show(focused);
  };

  /** Call this when the app comes to the foreground or leaves it. */
  show = (active: boolean) => {
    if (!active) this.flushPlace();
    const now = this.ports.now();
    if (this.isShown) this.leftAt = now;
    this.isShown = active && this.focused;
    if (!this.isShown) return;
    if (now - this.leftAt >= PLAN_SITTING_MERGE_MS) this.beginSitting();
    this.stay.begin();
  };

  /** The next sitting may begin on the shown page, where it only counts from its beginning on. */
  private beginSitting() {
    const { mode, page, place: here, visit, followState } = this.state;
    const { resume } = this.ports.settings.read().quran;
    if (!resume || visit || mode !== 'page' || (followState === 'along' && this.playerAyah())) return;
    const place = { surah: resume.surah, ayah: resume.ayah };
    const isAhead = ayahIndex(place.surah, place.ayah) > ayahIndex(here.surah, here.ayah);
    if (isAhead && this.pagesAt(page).includes(pageOfAyah(place))) this.set({ place, cursor: place });
  }

  private flushPlace = () => {
    this.endScroll();
    this.placeWriter.flush();
    this.stay.end();
  };

  /**
   * Marks the ayahs as read that no turn or scroll follows: the last ones of the Quran, or of a sitting of the plan. `ms`
   * is how long the user was here.
   */
  private countShown(ms: number) {
    const { mode, page, place, visit, followState, zoomed } = this.state;
    // The recitation tells by itself how far it has come.
    if (!this.isShown || visit || (followState === 'along' && this.playingAyah())) return;
    this.placeWriter.flush();
    const here = ayahIndex(place.surah, place.ayah);
    const last =
      mode === 'page' ? planPageEnd(Math.max(...this.pagesAt(page))) : here - place.ayah + this.lastSeen();
    const now = new Date(this.ports.now());
    this.ports.settings.update((all) => {
      const { resume } = all.quran;
      if (last === AYAH_COUNT - 1 && resume && sameAyah(resume, place))
        return withReadUpTo(all, ayahAt(last), now);
      if (mode === 'page' && (zoomed || this.pageScrolls)) return all; // its last ayahs may not have been seen
      return withStay(all, { place: here, last, ms }, mode === 'page', now);
    });
  }

  /** Whether this reader itself stored the place a moment ago. */
  isOwnWrite = (place: AyahRef) => this.placeWriter.isOwnWrite(place);

  private notePlace(place: AyahRef) {
    if (!this.state.visit) this.placeWriter.save(place);
  }

  // Opening again

  /** What is read from now on belongs to the reading that is active now. */
  followReading = () => this.placeWriter.followReading(() => this.endScroll());

  openAt = (place: AyahRef, visit: boolean) => {
    this.followReading();
    this.jumpTo(place, { visit });
  };

  /** Starts over like a newly opened reader, which follows nothing yet. Null for the mode of the settings. */
  restart = (mode: ReadMode | null) => {
    this.modeChoice.requested = mode;
    this.set({ mode: this.modeChoice.current(), followState: 'free' });
  };

  /** What another reader needs to open at the same place. */
  currentOpening = (): Pick<Opening, 'place' | 'mode' | 'visit'> => {
    this.flushPlace();
    return { place: this.handPlace(), mode: this.modeChoice.requested, visit: this.state.visit };
  };

  /** The place to continue from in another mode or reader. After turning back to earlier pages it is the cursor. */
  get nextPlace(): AyahRef {
    const { mode, place, page, cursor } = this.state;
    return mode === 'page' && !this.pagesAt(page).includes(pageOfAyah(cursor)) ? cursor : place;
  }

  private handPlace(): AyahRef {
    this.endScroll();
    return this.nextPlace;
  }

  private set(change: Partial<ReaderState>) {
    this.state = { ...this.state, ...change };
    this.subscribers.notify();
  }
}

const pageOfAyah = ({ surah, ayah }: AyahRef) => pageOf(surah, ayah);

/** Returns the page that has the first ayah, or else the one that has the next. */
const pageWith = (pages: readonly number[], ...ayahs: (AyahRef | null)[]) =>
  ayahs.map((ayah) => ayah && pageOfAyah(ayah)).find((page) => page !== null && pages.includes(page));
