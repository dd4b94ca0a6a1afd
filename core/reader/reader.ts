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
import { type AyahRef, pageOf } from '@/core/quran/units';
import { clampPlace, opensApart, sameAyah } from './params';
import { PlaceWriter } from './place-writer';
import type { Toggled } from './save-words';
import { type TapAct, tapAct } from './taps';

export type ReaderSheet =
  | ({ kind: 'ayah' | 'meaning' | 'note' | 'share' } & AyahRef)
  | { kind: 'text' | 'goto' }
  | { kind: 'addTo' | 'newList' | 'chooseList'; surah: number; from: number; to: number };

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
  /** Where the reader was before it last jumped. */
  before: AyahRef | null;
  /** The verses open anew at `ayah` whenever `n` changes. */
  anchor: { ayah: number; n: number };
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
    subscribe: (tell: () => void) => () => void;
    play: (surah: number, ayah: number, how: { stopAfter: number; apart: boolean }) => void;
    seekAyah: (ayah: number) => void;
  };
  timers: TimersPort;
  now: () => number;
  /** A small tick in the hand, for those who want it. */
  feel: () => void;
};

/** How it opens: `mode` until the user chooses another, null for the usual one. */
export type Opening = { place: AyahRef; mode: ReadMode | null; visit: boolean; plays: boolean };

type Jump = { mode?: ReadMode /** The way back stays what it was. */; quiet?: boolean };

/**
 * One reader of the Quran, for as long as its screen stands: where it is, what is chosen, how it follows the
 * recitation, and what of that is kept as the reading place.
 */
export class Reader {
  state: ReaderState;
  private readonly listeners = new Set<() => void>();
  private readonly places: PlaceWriter;
  /** The mode that the opening asked for, until the user chooses one. */
  private askedMode: ReadMode | null;
  private following = false;
  /** Something else is heard than what is read. */
  private apart: boolean;
  private focused = true;
  private heardLast = '';
  private two = false;

  constructor(
    private readonly ports: ReaderPorts,
    { place, mode, visit, plays }: Opening,
  ) {
    this.places = new PlaceWriter(ports);
    this.askedMode = mode;
    this.apart = opensApart(place, this.playingAt(), plays);
    this.state = {
      place,
      page: pageOf(place.surah, place.ayah),
      mode: mode ?? ports.settings.read().quran.readMode,
      cursor: place,
      selected: '',
      before: null,
      anchor: { ayah: place.ayah, n: 0 },
      sheet: null,
      visit,
      barsShown: true,
      zoomed: false,
    };
  }

  read = () => this.state;

  subscribe = (tell: () => void) => {
    this.listeners.add(tell);
    return () => this.listeners.delete(tell);
  };

  /** Follows the settings and the player until the returned function is called. */
  attach = () => {
    const stops = [
      this.ports.settings.subscribe(() => this.showMode()),
      this.ports.player.subscribe(() => this.follow()),
    ];
    return () => {
      for (const stop of stops) stop();
      this.places.flush();
    };
  };

  // Moving

  jumpTo = (place: AyahRef, { mode = this.state.mode, quiet = false }: Jump = {}) => {
    const { place: here, anchor, before } = this.state;
    if (mode !== this.state.mode) this.chooseMode(mode);
    this.set({
      place,
      cursor: place,
      selected: '',
      before: quiet || sameAyah(place, here) ? before : here,
      ...(mode === 'page'
        ? { page: pageOf(place.surah, place.ayah) }
        : { anchor: { ayah: place.ayah, n: anchor.n + 1 } }),
    });
    this.notePlace(place);
  };

  /** A jump by choice ends the visit. */
  goTo = (place: AyahRef, mode?: ReadMode) => {
    this.set({ visit: false });
    this.jumpTo(place, { mode });
  };

  openSurah = (surah: number) => this.jumpTo(clampPlace(surah, 1));

  toAyah = (ayah: number) => this.jumpTo(clampPlace(this.state.place.surah, ayah), { quiet: true });

  setMode = (mode: ReadMode) => {
    if (mode !== this.state.mode) this.jumpTo(this.handPlace(), { mode, quiet: true });
  };

  /** Going back through the pages is looking; going on past the cursor is reading. */
  turn = (to: number) => {
    const page = clampPage(to);
    const { cursor } = this.state;
    const shown = this.pagesAt(page);
    const playing = this.playingAt();
    if (playing) {
      this.apart = !shown.includes(pageOf(playing.surah, playing.ayah));
      if (this.apart) this.following = false;
    }
    const cursorPage = pageOf(cursor.surah, cursor.ayah);
    const place = shown.includes(cursorPage) ? cursor : pageStart(page);
    const readOn = !shown.includes(cursorPage) && page > cursorPage;
    this.set({ page, place, selected: '', ...(readOn && { cursor: place }) });
    if (readOn) this.notePlace(place);
  };

  /** The user's own scrolling through the verses came to rest. */
  settle = (ayah: number) => {
    const { surah } = this.state.place;
    if (this.playingAt()?.surah === surah || ayah === this.state.place.ayah) return;
    const place = { surah, ayah };
    this.set({ place });
    this.notePlace(place);
  };

  // Touching

  tap = (ayah: AyahRef | null, asksMore: boolean): TapAct => {
    const { barsShown, cursor } = this.state;
    const act = tapAct({
      barsShown,
      onAyah: ayah !== null,
      isCurrent: ayah !== null && (sameAyah(ayah, cursor) || sameAyah(ayah, this.playingAt())),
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
      this.apart = false;
      this.ports.player.seekAyah(place.ayah);
    }
    this.notePlace(place);
  };

  hold = ({ surah, ayah }: AyahRef) => {
    this.open({ kind: 'ayah', surah, ayah });
    this.set({ selected: noteKey(surah, ayah) });
    this.ports.feel();
  };

  /** Null closes the sheet that is open. */
  open = (sheet: ReaderSheet | null) => this.set({ sheet, ...(!sheet && { selected: '' }) });

  zoom = (zoomed: boolean) => this.set({ zoomed });

  /** What was there before; null when the change couldn't be saved. */
  toggleMark = ({ surah, ayah }: AyahRef): Toggled | null =>
    this.toggled(
      (all) => isBookmarked(all, surah, ayah),
      (all, now) => toggleBookmark(all, surah, ayah, now),
    );

  markPage = (page: number): Toggled | null =>
    this.toggled(
      (all) => isPageBookmarked(all, page),
      (all, now) => togglePageBookmark(all, page, now),
    );

  /** Ends the visit and reads on where it led. */
  readOnFromHere = () => {
    const { surah, ayah } = this.handPlace();
    const now = new Date(this.ports.now());
    if (this.ports.settings.update((all) => withReadingPlace(all, surah, ayah, now)))
      this.set({ visit: false });
  };

  // The recitation

  playFrom = ({ surah, ayah }: AyahRef, stopAfter = 0, apart = false) => {
    this.apart = false;
    this.following = true;
    this.ports.player.play(surah, ayah, { stopAfter, apart });
  };

  focus = (focused: boolean) => {
    this.focused = focused;
    if (!focused) this.places.flush();
  };

  flushPlace = () => this.places.flush();

  /** Whether something else of the surah is heard than what is read. */
  isApart = () => this.apart;

  /**
   * One page shows now, or two. Where only the player's bar takes the second one its room, the page stays that is heard
   * or chosen.
   */
  showPages = (two: boolean, fits: boolean) => {
    const closed = this.two && !two && fits;
    const pair = this.pagesAt(this.state.page);
    this.two = two;
    if (!closed) return;
    const pages = [this.playingAt(), this.state.cursor].map((at) => (at ? pageOf(at.surah, at.ayah) : 0));
    this.set({ page: pages.find((page) => pair.includes(page)) ?? this.state.page });
  };

  /** Of the pages in sight, the one that an action is about. */
  thePage = (): number => {
    if (this.state.mode === 'verse') return pageOf(this.state.place.surah, this.state.place.ayah);
    const shown = this.pagesAt(this.state.page);
    const places = [this.heard(), this.state.cursor].map((at) => (at ? pageOf(at.surah, at.ayah) : 0));
    return places.find((page) => shown.includes(page)) ?? shown[0];
  };

  // Opening again

  /** Whoever asks for a place from outside is led there, on a visit or to read. */
  openAt = (place: AyahRef, visit: boolean) => {
    this.set({ visit });
    this.jumpTo(place);
  };

  /** Reads as a new reader would: in the mode that is asked for, or else the usual one, and following nothing yet. */
  beginAnew = (place: AyahRef, mode: ReadMode | null, plays: boolean) => {
    this.askedMode = mode;
    this.set({ mode: mode ?? this.ports.settings.read().quran.readMode });
    this.following = false;
    this.apart = opensApart(place, this.playingAt(), plays);
  };

  /** Whether the reading place moved there because this reader wrote it a moment ago. */
  wrote = (place: AyahRef) => this.places.wrote(place);

  /** What another reader needs to go on just here. */
  standing = (): Omit<Opening, 'plays'> => {
    this.places.flush();
    return { place: this.handPlace(), mode: this.askedMode, visit: this.state.visit };
  };

  // Within

  private toggled(
    isMarked: (settings: Settings) => boolean,
    change: (settings: Settings, now: Date) => Settings,
  ): Toggled | null {
    const { settings, now } = this.ports;
    const before = settings.read();
    const saved = settings.update((all) => change(all, new Date(now())));
    return saved ? { removed: isMarked(before), count: before.quran.bookmarks.length } : null;
  }

  private set(change: Partial<ReaderState>) {
    this.state = { ...this.state, ...change };
    for (const tell of [...this.listeners]) tell();
  }

  private pagesAt = (page: number) => spreadPages(page, this.two && this.state.mode === 'page');

  /** A mode that the user chooses is the one to read in from now on. */
  private chooseMode(mode: ReadMode) {
    this.askedMode = mode;
    this.set({ mode, barsShown: true });
    const saved = this.ports.settings.update((all) =>
      all.quran.readMode === mode ? all : withQuran(all, { readMode: mode }),
    );
    if (saved) this.askedMode = null;
  }

  private showMode() {
    const mode = this.askedMode ?? this.ports.settings.read().quran.readMode;
    if (mode !== this.state.mode) this.jumpTo(this.handPlace(), { mode, quiet: true });
  }

  /** Back among earlier pages, the reading still stands at the cursor. */
  private handPlace(): AyahRef {
    const { mode, place, cursor } = this.state;
    const away =
      mode === 'page' && !this.pagesAt(this.state.page).includes(pageOf(cursor.surah, cursor.ayah));
    return away ? cursor : place;
  }

  private notePlace(place: AyahRef) {
    if (!this.state.visit) this.places.note(place);
  }

  /** The ayah that the player stands at. */
  private heard(): AyahRef | null {
    const player = this.ports.player.read();
    return isActive(player) && player.surah > 0 && player.ayah > 0 ? player : null;
  }

  private playingAt = () => (this.ports.player.read().status === 'playing' ? this.heard() : null);

  private follow() {
    const playing = this.playingAt();
    const key = playing ? noteKey(playing.surah, playing.ayah) : '';
    if (key === this.heardLast) return;
    this.heardLast = key;
    if (!playing) {
      const player = this.ports.player.read();
      if (!isActive(player)) {
        // The next surah may still be on its way.
        if (player.status !== 'ended') this.following = false;
        this.apart = false;
      }
      return;
    }
    const { place: here, mode, page, anchor } = this.state;
    if (playing.surah === here.surah && !this.apart) this.following = true;
    if (!this.following || !this.focused) return;

    const place = { surah: playing.surah, ayah: playing.ayah };
    const heardPage = pageOf(place.surah, place.ayah);
    this.set({
      place,
      cursor: place,
      ...(mode === 'page' && !this.pagesAt(page).includes(heardPage) && { page: heardPage }),
      ...(mode === 'verse' &&
        place.surah !== here.surah && { anchor: { ayah: place.ayah, n: anchor.n + 1 } }),
    });
    // What a playlist recites is heard, not read.
    if (!this.ports.player.read().queue) this.notePlace(place);
    this.ports.feel();
  }
}
