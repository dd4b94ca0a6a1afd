import {
  isBookmarked,
  isPageBookmarked,
  toggleBookmark,
  togglePageBookmark,
} from '@/core/document/bookmarks';
import type { Settings } from '@/core/document/document';
import { withQuran } from '@/core/document/document';
import type { Keeper } from '@/core/document/keeper';
import { noteKey } from '@/core/document/reading';
import type { ReadMode } from '@/core/document/terms';
import { withReadingPlace } from '@/core/document/updaters';
import type { TimersPort } from '@/core/player/ports';
import { isActive, type PlayerState } from '@/core/player/state';
import { clampPage, pageStart, spreadPages } from '@/core/quran/pages';
import { type AyahRef, nearestAyah, pageOf } from '@/core/quran/units';
import { type FollowState, followStateAfterMove, followUpdate, playerAyah, playingAyah } from './follow';
import { isPlayingElsewhere, sameAyah } from './params';
import { PlaceWriter } from './place-writer';
import type { ToggleResult } from './save-words';
import { type TapAct, tapAct } from './taps';

export type ReaderSheet =
  | ({ kind: 'ayah' | 'meaning' | 'note' | 'share' } & AyahRef)
  | { kind: 'text' | 'goto' }
  | { kind: 'addTo' | 'newList' | 'chooseList'; surah: number; from: number; to: number };

/** The verses open anew at `ayah` whenever `n` changes. */
export type Anchor = { ayah: number; n: number };

export type ReaderState = {
  /** Names the surah that is shown, and is kept as the reading place. */
  place: AyahRef;
  /** The page that is turned to. */
  page: number;
  mode: ReadMode;
  /** The chosen ayah. */
  cursor: AyahRef;
  /** The `noteKey` of the ayah whose sheet is open, or "". */
  selected: string;
  /** Where the reader was before it last jumped; at first where reading stood, when the reader opened elsewhere. */
  before: AyahRef | null;
  followState: FollowState;
  anchor: Anchor;
  sheet: ReaderSheet | null;
  /** A look from elsewhere, which leaves the reading place alone. */
  visit: boolean;
  barsShown: boolean;
  /** A page is enlarged: the bars make room, and come back after. */
  zoomed: boolean;
};

export type ReaderPorts = {
  settings: Pick<Keeper<Settings>, 'read' | 'update' | 'subscribe'>;
  player: {
    read: () => PlayerState;
    subscribe: (notify: () => void) => () => void;
    play: (surah: number, ayah: number, how: { stopAfter: number; apart: boolean }) => void;
    seekAyah: (ayah: number) => void;
  };
  timers: TimersPort;
  now: () => number;
  /** A small tick in the hand, for those who want it. */
  hapticTick: () => void;
};

/** How it opens: `mode` until the user chooses another, null for the usual one. `resume` is where reading stands. */
export type Opening = {
  place: AyahRef;
  mode: ReadMode | null;
  visit: boolean;
  plays: boolean;
  resume: AyahRef | null;
};

type Jump = {
  mode?: ReadMode;
  visit?: boolean;
  /** No step by choice: the way back and what is followed stay what they were. */
  keepsFollowing?: boolean;
};

/**
 * One reader of the Quran, for as long as its screen stands: where it is, what is chosen, how it follows the
 * recitation, and what of that is kept as the reading place.
 */
export class Reader {
  state: ReaderState;
  private readonly listeners = new Set<() => void>();
  private readonly placeWriter: PlaceWriter;
  /** The mode that the opening asked for, until the user chooses one. */
  private requestedMode: ReadMode | null;
  private focused = true;
  private lastHeardKey = '';
  /** The surah that was asked for while another one sounds; 0 for none. */
  private awaitedSurah = 0;
  private showsTwoPages = false;
  /** Makes the verses tell where they stand, also while they still glide. */
  private endScroll = () => {};

  constructor(
    private readonly ports: ReaderPorts,
    { place, mode, visit, plays, resume }: Opening,
  ) {
    this.placeWriter = new PlaceWriter(ports);
    this.requestedMode = mode;
    this.state = {
      place,
      page: pageOf(place.surah, place.ayah),
      mode: mode ?? ports.settings.read().quran.readMode,
      cursor: place,
      selected: '',
      before: resume && !sameAyah(resume, place) ? { surah: resume.surah, ayah: resume.ayah } : null,
      followState: !plays && isPlayingElsewhere(this.playerAyah(), place) ? 'apart' : 'free',
      anchor: { ayah: place.ayah, n: 0 },
      sheet: null,
      visit,
      barsShown: true,
      zoomed: false,
    };
  }

  read = () => this.state;

  subscribe = (notify: () => void) => {
    this.listeners.add(notify);
    return () => this.listeners.delete(notify);
  };

  /** Follows the settings and the player until the returned function is called. */
  attach = () => {
    const stops = [
      this.ports.settings.subscribe(() => this.applySettingsMode()),
      this.ports.player.subscribe(() => this.followPlayer()),
    ];
    return () => {
      for (const stop of stops) stop();
      this.placeWriter.flush();
    };
  };

  /** Registers how to make the verses tell where they stand, so that the place is up to date when it is asked for. */
  registerScroll = (rest: () => void) => {
    this.endScroll = rest;
    return () => {
      if (this.endScroll === rest) this.endScroll = () => {};
    };
  };

  // Moving

  jumpTo = (place: AyahRef, { mode = this.state.mode, visit, keepsFollowing = false }: Jump = {}) => {
    this.endScroll();
    const { place: here, anchor, before } = this.state;
    if (mode !== this.state.mode) this.chooseMode(mode);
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
    this.notePlace(place);
  };

  /** A jump by choice ends the visit. */
  goTo = (place: AyahRef, mode?: ReadMode) => this.jumpTo(place, { mode, visit: false });

  openSurah = (surah: number) => this.jumpTo(nearestAyah(surah, 1));

  /** Goes with a step of the player's bar, unless that steps through what is heard elsewhere in the surah. */
  toAyah = (ayah: number) => {
    const { followState, place } = this.state;
    const away = followState === 'left' || followState === 'apart';
    const { status, surah } = this.ports.player.read();
    if (away && surah === place.surah && (status === 'playing' || status === 'loading')) return;
    this.jumpTo(nearestAyah(place.surah, ayah), { keepsFollowing: true });
  };

  /** Back to the recitation that was left, and on with it. */
  backToPlaying = () => {
    const { surah, ayah } = this.playerAyah() ?? this.state.place;
    this.jumpTo({ surah, ayah });
    this.set({ followState: 'along' });
  };

  setMode = (mode: ReadMode) => {
    if (mode !== this.state.mode) this.jumpTo(this.handPlace(), { mode, keepsFollowing: true });
  };

  /** Going back through the pages is looking; going on past the cursor is reading. */
  turnToPage = (to: number) => {
    const page = clampPage(to);
    const { cursor } = this.state;
    const shown = this.pagesAt(page);
    const heard = this.playerAyah();
    const followState = this.followStateAfterJump(
      heard !== null && !shown.includes(pageOf(heard.surah, heard.ayah)),
    );
    const cursorPage = pageOf(cursor.surah, cursor.ayah);
    const place = shown.includes(cursorPage) ? cursor : pageStart(page);
    const readOn = !shown.includes(cursorPage) && page > cursorPage;
    this.set({ page, place, followState, selected: '', ...(readOn && { cursor: place }) });
    if (readOn) this.notePlace(place);
  };

  /** The user's own scrolling through the verses came to rest; `far` when it was a leap through the surah. */
  settle = (place: AyahRef, far = false) => {
    const { place: here } = this.state;
    if (place.surah !== here.surah) return;
    const elsewhere = isPlayingElsewhere(this.playerAyah(), place);
    if (far) this.set({ followState: this.followStateAfterJump(elsewhere) });
    const { followState } = this.state;
    if ((followState === 'along' && this.playingAyah()) || sameAyah(place, here)) return;
    // A recitation that goes on later doesn't take the user back from where they have read on to.
    if (this.ports.player.read().status === 'paused')
      this.set({ followState: followStateAfterMove(followState, elsewhere) });
    this.set({ place });
    this.notePlace(place);
  };

  // Touching

  tap = (ayah: AyahRef | null, asksMore: boolean): TapAct => {
    const { barsShown, cursor } = this.state;
    const act = tapAct({
      barsShown,
      onAyah: ayah !== null,
      isCurrent: ayah !== null && (sameAyah(ayah, cursor) || sameAyah(ayah, this.playingAyah())),
      asksMore,
    });
    if (act.choose && ayah) this.chooseAyah(ayah);
    if (act.bars !== 'keep') this.set({ barsShown: act.bars === 'show' });
    return act;
  };

  chooseAyah = (place: AyahRef) => {
    this.set({ place, cursor: place });
    const { status, surah } = this.ports.player.read();
    if (surah === place.surah && (status === 'playing' || status === 'paused')) {
      this.set({ followState: 'along' });
      this.ports.player.seekAyah(place.ayah);
    }
    this.notePlace(place);
  };

  hold = ({ surah, ayah }: AyahRef) => {
    this.open({ kind: 'ayah', surah, ayah });
    this.set({ selected: noteKey(surah, ayah) });
    this.ports.hapticTick();
  };

  /** Null closes the sheet that is open. */
  open = (sheet: ReaderSheet | null) => this.set({ sheet, ...(!sheet && { selected: '' }) });

  zoom = (zoomed: boolean) => this.set({ zoomed });

  /** What was there before; null when the change couldn't be saved. */
  toggleMark = ({ surah, ayah }: AyahRef): ToggleResult | null =>
    this.saveToggle(
      (all) => isBookmarked(all, surah, ayah),
      (all, now) => toggleBookmark(all, surah, ayah, now),
    );

  markPage = (page: number): ToggleResult | null =>
    this.saveToggle(
      (all) => isPageBookmarked(all, page),
      (all, now) => togglePageBookmark(all, page, now),
    );

  /** Ends the visit and reads on where it led. */
  readOnFromHere = () => {
    this.endScroll();
    const { place } = this.state;
    const now = new Date(this.ports.now());
    if (this.ports.settings.update((all) => withReadingPlace(all, place.surah, place.ayah, now)))
      this.set({ visit: false, cursor: place });
  };

  // The recitation

  playFrom = ({ surah, ayah }: AyahRef, stopAfter = 0, apart = false) => {
    const player = this.ports.player.read();
    // The one that still sounds may go on for long, or for good where the asked one can't be had.
    this.awaitedSurah = isActive(player) && player.surah !== surah ? surah : 0;
    this.set({ followState: this.awaitedSurah ? 'apart' : 'along' });
    this.ports.player.play(surah, ayah, { stopAfter, apart });
  };

  focus = (focused: boolean) => {
    this.focused = focused;
    if (!focused) this.flushPlace();
  };

  flushPlace = () => {
    this.endScroll();
    this.placeWriter.flush();
  };

  /**
   * One page shows now, or two. Where only the player's bar takes the second one its room, the page stays that is heard
   * or chosen.
   */
  showPages = (two: boolean, fits: boolean) => {
    const closed = this.showsTwoPages && !two && fits;
    const pair = this.pagesAt(this.state.page);
    this.showsTwoPages = two;
    if (!closed) return;
    const pages = [this.playingAyah(), this.state.cursor].map((at) => (at ? pageOf(at.surah, at.ayah) : 0));
    this.set({ page: pages.find((page) => pair.includes(page)) ?? this.state.page });
  };

  /** Of the pages in sight, the one that an action is about. */
  thePage = (): number => {
    if (this.state.mode === 'verse') return pageOf(this.state.place.surah, this.state.place.ayah);
    const shown = this.pagesAt(this.state.page);
    const places = [this.playerAyah(), this.state.cursor].map((at) => (at ? pageOf(at.surah, at.ayah) : 0));
    return places.find((page) => shown.includes(page)) ?? shown[0];
  };

  // Opening again

  /** Whoever asks for a place from outside is led there, on a visit or to read. */
  openAt = (place: AyahRef, visit: boolean) => this.jumpTo(place, { visit });

  /** Reads as a new reader would: in the mode that is asked for, or else the usual one, and following nothing yet. */
  restart = (mode: ReadMode | null) => {
    this.requestedMode = mode;
    this.set({ mode: mode ?? this.ports.settings.read().quran.readMode, followState: 'free' });
  };

  /** Whether the reading place moved there because this reader wrote it a moment ago. */
  isOwnWrite = (place: AyahRef) => this.placeWriter.isOwnWrite(place);

  /** What another reader needs to go on just here. */
  currentOpening = (): Pick<Opening, 'place' | 'mode' | 'visit'> => {
    this.flushPlace();
    return { place: this.handPlace(), mode: this.requestedMode, visit: this.state.visit };
  };

  // Within

  private saveToggle(
    isMarked: (settings: Settings) => boolean,
    change: (settings: Settings, now: Date) => Settings,
  ): ToggleResult | null {
    const { settings, now } = this.ports;
    const before = settings.read();
    const saved = settings.update((all) => change(all, new Date(now())));
    return saved ? { removed: isMarked(before), count: before.quran.bookmarks.length } : null;
  }

  private set(change: Partial<ReaderState>) {
    this.state = { ...this.state, ...change };
    for (const notify of [...this.listeners]) notify();
  }

  private pagesAt = (page: number) => spreadPages(page, this.showsTwoPages && this.state.mode === 'page');

  /** A mode that the user chooses is the one to read in from now on. */
  private chooseMode(mode: ReadMode) {
    this.requestedMode = mode;
    this.set({ mode, barsShown: true });
    const saved = this.ports.settings.update((all) =>
      all.quran.readMode === mode ? all : withQuran(all, { readMode: mode }),
    );
    if (saved) this.requestedMode = null;
  }

  private applySettingsMode() {
    const mode = this.requestedMode ?? this.ports.settings.read().quran.readMode;
    if (mode !== this.state.mode) this.jumpTo(this.handPlace(), { mode, keepsFollowing: true });
  }

  /** Back among earlier pages, the reading still stands at the cursor. */
  private handPlace(): AyahRef {
    this.endScroll();
    const { mode, place, cursor } = this.state;
    const away =
      mode === 'page' && !this.pagesAt(this.state.page).includes(pageOf(cursor.surah, cursor.ayah));
    return away ? cursor : place;
  }

  private notePlace(place: AyahRef) {
    if (!this.state.visit) this.placeWriter.save(place);
  }

  private playerAyah = () => playerAyah(this.ports.player.read());

  private playingAyah = () => playingAyah(this.ports.player.read());

  /** After a step by choice nothing is waited for any more. */
  private followStateAfterJump(elsewhere: boolean): FollowState {
    this.awaitedSurah = 0;
    return followStateAfterMove(this.state.followState, elsewhere);
  }

  private followPlayer() {
    const player = this.ports.player.read();
    const playing = this.playingAyah();
    const key = playing ? noteKey(playing.surah, playing.ayah) : '';
    if (key === this.lastHeardKey) return;
    this.lastHeardKey = key;
    // It has stopped, and the user may have scrolled away from what was heard.
    if (!playing && player.status !== 'loading') this.endScroll();
    const { awaitedSurah, focused } = this;
    const change = followUpdate(
      { ...this.state, shown: this.pagesAt(this.state.page), awaitedSurah, focused },
      player,
    );
    if (playing?.surah === awaitedSurah) this.awaitedSurah = 0;
    if (change.place || change.followState !== this.state.followState) this.set(change);
    if (!change.place) return;
    // What a playlist recites is heard, not read.
    if (!player.queue) this.notePlace(change.place);
    this.ports.hapticTick();
  }
}
