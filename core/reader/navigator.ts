import type { AyahRef } from '@/core/quran/units';
import { dayVerseApart, dayVerseStop } from './day-verse';
import { paneOpensAt } from './pane';
import {
  type AskStamp,
  fromParams,
  modeOf,
  openAyahAsk,
  opensAsVisit,
  type ReaderParams,
  reciteIsNew,
  reciteLink,
  recitePlayAsk,
  sameAyah,
  visitParams,
} from './params';
import { Reader, type ReaderPorts } from './reader';

/**
 * Opens places in a reader: from its route, from links, and from the Quran tab beside it. The phone may report the same
 * link twice, as a route and as a link: the reader follows it once.
 */
export class ReaderNavigator {
  readonly reader: Reader;
  private openedWith: ReaderParams;
  private lastRequest: { route: string; play: string; open: string };
  private stamps: { play: AskStamp | null; open: AskStamp | null } = { play: null, open: null };
  private isTextReady = false;
  private playWhenReady: boolean;

  constructor(
    private readonly ports: ReaderPorts,
    params: ReaderParams,
    inPane = false,
  ) {
    const resume = this.resume();
    const opening = inPane ? paneOpensAt(params, ports.player.read(), resume) : params;
    const place = fromParams(opening, resume);
    this.openedWith = opening;
    this.playWhenReady = params.play === '1';
    this.lastRequest = { route: params.n, play: recitePlayAsk(params), open: openAyahAsk(params) };
    const visit = opensAsVisit(opening, place, resume);
    const plays = this.playWhenReady;
    this.reader = new Reader(ports, { place, mode: modeOf(params), visit, plays, resume });
  }

  /** Call this when the text is on the screen. Starts a recitation that waited for it. */
  onTextReady = () => {
    this.isTextReady = true;
    if (!this.playWhenReady) return;
    this.playWhenReady = false;
    this.play(this.openedWith, this.reader.state.place);
  };

  /** Goes where the new route leads. Ignores the changes that `routeUpdate` made. */
  onRouteChange = (params: ReaderParams) => {
    const play = recitePlayAsk(params);
    const open = openAyahAsk(params);
    const plays = play !== '' && play !== this.lastRequest.play;
    const opens = open !== '' && open !== this.lastRequest.open;
    const moved = params.n !== this.lastRequest.route;
    this.lastRequest = { route: params.n, play, open };
    if (!moved && !plays && !opens) return;
    if (opens) this.stamps.open = { key: `${params.n}|${open}`, at: this.ports.now() };
    const place = fromParams(params, this.resume());
    this.openAt(params, place);
    if (plays) this.reciteAsked(params, place);
  };

  /**
   * What to change in the route, or null. The route names the surah that is read, and no ayah once the user has left
   * it: a reload then continues at the stored reading place. During a visit it keeps the ayah, which is stored nowhere
   * else.
   */
  routeUpdate = (): Pick<ReaderParams, 'n' | 'ayah' | 'play'> | null => {
    const { visit } = this.reader.state;
    const place = this.reader.nextPlace;
    const n = String(place.surah);
    const namesAyah = this.lastRequest.open !== '' || this.lastRequest.play !== '';
    const leftAyah = namesAyah && !visit && !sameAyah(place, fromParams(this.openedWith));
    if (n === this.lastRequest.route && !leftAyah) return null;
    this.lastRequest = { route: n, play: '', open: '' };
    return { n, ayah: undefined, play: undefined };
  };

  /** Follows a link that leads to the current route. `onRouteChange` isn't called then. */
  onLinkOpen = (link: string, current: ReaderParams) => {
    const params = reciteLink(link);
    if (!params) return;
    const place = fromParams(params);
    const now = this.ports.now();
    const open = openAyahAsk(params);
    const play = recitePlayAsk(params);
    if (open && open === openAyahAsk(current)) {
      const key = `${params.n}|${open}`;
      if (!reciteIsNew(this.stamps.open, key, now)) return;
      this.stamps.open = { key, at: now };
      this.openAt(params, place);
    } else if (play && play === recitePlayAsk(current)) {
      if (!reciteIsNew(this.stamps.play, playKey(params, place), now)) return;
      this.openAt(params, place);
      this.reciteAsked(params, place);
    }
  };

  /** Opens a place that the Quran tab asks for. */
  onPaneChange = (params: ReaderParams) => {
    const { reader } = this;
    const place = fromParams(params, this.resume());
    const here = sameAyah(place, reader.state.place);
    if (params.keep) {
      reader.followReading();
      const own = params.keep === 'late' && reader.isOwnWrite(place);
      if (!here && !reader.state.visit && !own) reader.jumpTo(place);
      return;
    }
    const plays = params.play === '1';
    const asked = modeOf(params);
    const mode = asked ?? this.ports.settings.read().quran.readMode;
    if (here && mode === reader.state.mode && !plays) return;
    reader.restart(asked);
    this.openAt(params, place);
    if (plays) this.play(params, place);
  };

  /** The params that open another reader at the same place. */
  wholeAsk = (): ReaderParams => {
    const { place, mode, visit } = this.reader.currentOpening();
    return {
      n: String(place.surah),
      ayah: String(place.ayah),
      ...(mode && { mode }),
      ...(visit && visitParams(this.openedWith)),
    };
  };

  private resume = () => this.ports.settings.read().quran.resume;

  private openAt(params: ReaderParams, place: AyahRef) {
    this.openedWith = params;
    this.reader.openAt(place, opensAsVisit(params, place, this.resume()));
  }

  private reciteAsked(params: ReaderParams, place: AyahRef) {
    const key = playKey(params, place);
    const now = this.ports.now();
    if (!reciteIsNew(this.stamps.play, key, now)) return;
    this.stamps.play = { key, at: now };
    this.play(params, place);
  }

  private play(params: ReaderParams, place: AyahRef) {
    if (!this.isTextReady) {
      this.playWhenReady = true;
      return;
    }
    const stop = dayVerseStop(params, place, new Date(this.ports.now()), this.ports.settings.read());
    this.reader.playFrom(place, stop, dayVerseApart(params));
  }
}

const playKey = ({ from = '' }: ReaderParams, { surah, ayah }: AyahRef) => `${surah}:${ayah}|${from}`;
