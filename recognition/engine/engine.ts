import { type Config, DEFAULT_CONFIG } from '../config';
import { Tracker } from '../following/tracker';
import type { SlipWatch } from '../judging/slips';
import { VerdictTracer } from '../judging/verdicts';
import type { QuranCorpus } from '../quran/corpus';
import type { AyahPlace, Passage } from '../quran/places';
import type { QuranIndex } from '../quran/search';
import { type CtcToken, expandTokens, type HeardChar } from '../sound/decoder';
import type { FramePosteriors } from '../sound/posteriors';
import type { EngineEvent, ExpectedWindow } from './events';
import { Follower } from './follower';
import { RecentSounds, type Start } from './recent-sounds';
import { skippedAyah } from './skipped-ayah';

/** Finds the reciter in the Quran and follows them. Searches until it finds the place, or `track` names it. */
export class RecitationEngine {
  /** Called before the engine moves to another surah, while `tracker` and `tracer` still have the old one. */
  onBeforeRelocate: (() => void) | null = null;

  private follower: Follower | null = null;
  private readonly recentSounds: RecentSounds;
  private framesDecoded = 0;
  private searchStartFrame = 0;
  private lastSearchFrame = 0;
  private lastSearchHeard = 0;
  private locateFailed = false;
  private lastCheckFrame = 0;
  private lastCheckHeard = 0;
  private lastProgressFrame = 0;
  private lastCharFrame = 0;

  private hint: AyahPlace | null = null;
  private stay = false;
  private correction = false;
  private expected: ExpectedWindow | null = null;
  /** True once the reciter was found in the expected passage: from then on they may begin anywhere in it. */
  private expectedLocked = false;
  private posteriors: FramePosteriors | null = null;
  private slips: SlipWatch | null = null;

  constructor(
    private readonly corpus: QuranCorpus,
    private readonly index: QuranIndex,
    private readonly cfg: Config = DEFAULT_CONFIG,
  ) {
    this.recentSounds = new RecentSounds(index, cfg);
  }

  get state(): 'searching' | 'tracking' {
    return this.follower ? 'tracking' : 'searching';
  }

  get tracker(): Tracker | null {
    return this.follower?.tracker ?? null;
  }

  get tracer(): VerdictTracer | null {
    return this.follower?.tracer ?? null;
  }

  /** The expected passage, or null unless the recitation is checked. */
  get window() {
    return this.correction ? this.expected : null;
  }

  get isHeld() {
    return this.follower?.isHeld ?? false;
  }

  /** Whether the reciter has paused. */
  get settled() {
    return this.framesDecoded - this.lastCharFrame >= this.cfg.settleFrames;
  }

  /** Takes the sounds heard since the last call, and the decoder's frame count after them. */
  feed(tokens: readonly CtcToken[], framesDecoded: number): EngineEvent[] {
    if (framesDecoded < this.framesDecoded) this.restartClock(framesDecoded);
    this.framesDecoded = framesDecoded;
    const heard = expandTokens(tokens);
    if (heard.length) this.lastCharFrame = framesDecoded;
    this.recentSounds.add(heard);
    return this.follower ? this.follow(this.follower, heard) : this.locate();
  }

  startSearch() {
    this.follower = null;
    this.recentSounds.clear();
    this.lastSearchHeard = 0;
    this.lastCheckHeard = 0;
    this.locateFailed = false;
    this.restartClock(this.framesDecoded);
  }

  /** Follows from a place that the caller knows. */
  track(surah: number, ayah: number, word = 0): EngineEvent[] {
    return this.lock({ word: this.corpus.wordIndex(surah, ayah, word), from: this.recentSounds.length });
  }

  setExpected(passage: Passage | null) {
    this.expectedLocked = false;
    this.expected = null;
    if (!passage || !this.corpus.hasAyah(passage.surah, passage.ayah)) return;
    const { surah, ayah, ayahEnd = ayah } = passage;
    const last = Math.max(ayah, Math.min(ayahEnd, this.corpus.surahs[surah - 1].ayahCount));
    const firstWord = this.corpus.ayahFirstWord(surah, ayah);
    const endWord = this.corpus.ayahFirstWord(surah, last) + this.corpus.ayahWordCount(surah, last);
    this.expected = { surah, ayah, firstWord, endWord };
  }

  setCorrection(on: boolean) {
    this.correction = on;
    this.configureTracer(this.tracer);
  }

  setPosteriors(posteriors: FramePosteriors | null) {
    this.posteriors = posteriors;
    this.configureTracer(this.tracer);
  }

  setSlips(slips: SlipWatch | null) {
    this.slips = slips;
    this.configureTracer(this.tracer);
  }

  /** Keeps the engine on its surah, however badly the recitation fits. */
  setStayOnSurah(stay: boolean) {
    this.stay = stay;
  }

  setHint(hint: AyahPlace | null) {
    this.hint = hint;
  }

  /** Judges what was heard when the reciter stopped before they were found. */
  alignBuffer(): VerdictTracer | null {
    const { window, recentSounds, cfg } = this;
    const { stopAlignDistance, searchMinChars, searchDecisiveDistance } = cfg;
    if (!this.correction || this.follower || !(stopAlignDistance > 0 || window)) return null;
    if (recentSounds.length < searchMinChars) return null;
    if (window && !this.expectedLocked)
      return this.detachedTracer(
        window.surah,
        window.firstWord,
        recentSounds.from(recentSounds.preambleLength(window)),
      );
    const { hit, start } = recentSounds.search(cfg.searchQueryChars, window ?? this.hint);
    const limit = stopAlignDistance > 0 ? stopAlignDistance : searchDecisiveDistance;
    if (!hit || hit.distance > limit || (window && !within(window, hit.wordIndex))) return null;
    const { word, from } = recentSounds.wholeAyah(hit, start);
    return this.detachedTracer(hit.surah, word, recentSounds.from(from));
  }

  /** Judges characters from a word on, without moving the engine's own tracker. */
  detachedTracer(surah: number, word: number, heard: readonly HeardChar[]): VerdictTracer {
    const tracer = this.newTracer(surah, word);
    tracer.anchorAyahEnd = this.cfg.anchorAyahEnd;
    tracer.tracker.feed(heard);
    return tracer;
  }

  /** An ayah of the expected passage that the reciter seems to have left out. */
  skippedAyah(tracker = this.tracker): AyahPlace | null {
    return tracker && this.window && skippedAyah(tracker, this.window, this.index.table, this.cfg);
  }

  private restartClock(frame: number) {
    this.searchStartFrame = frame;
    this.lastSearchFrame = frame;
    this.lastCheckFrame = frame;
    this.lastProgressFrame = frame;
    this.lastCharFrame = frame;
  }

  private locate(): EngineEvent[] {
    const { window, recentSounds, cfg, framesDecoded } = this;
    const expected = window && !this.expectedLocked ? recentSounds.startOf(window) : null;
    if (expected) return this.lock(expected);

    const fresh = recentSounds.total - this.lastSearchHeard;
    const waited = framesDecoded - this.lastSearchFrame >= cfg.searchEveryFrames;
    const due = fresh >= cfg.searchEveryChars || (fresh > 0 && waited);
    if (due && recentSounds.length >= cfg.searchMinChars) {
      this.lastSearchFrame = framesDecoded;
      this.lastSearchHeard = recentSounds.total;
      const { hit, start, decisive } = recentSounds.search(cfg.searchQueryChars, window ?? this.hint);
      if (hit && decisive && (!window || within(window, hit.wordIndex)))
        return this.lock(
          this.correction ? recentSounds.wholeAyah(hit, start) : { word: hit.wordIndex, from: start },
        );
    }
    if (this.locateFailed || framesDecoded - this.searchStartFrame < cfg.locateFailedFrames) return [];
    this.locateFailed = true;
    return [{ type: 'locateFailed' }];
  }

  private lock({ word: wordIndex, from }: Start, relocated = false): EngineEvent[] {
    const { corpus } = this;
    const before = this.follower?.cursorAyah;
    if (relocated) this.onBeforeRelocate?.();
    const [surah, ayah] = [corpus.wordSurah[wordIndex], corpus.wordAyah[wordIndex]];
    const place = { surah, ayah, word: corpus.wordInAyah[wordIndex] };
    const tracer = this.newTracer(surah, wordIndex);
    this.configureTracer(tracer);
    const follower = new Follower(tracer, this.cfg);
    this.follower = follower;
    if (this.window) this.expectedLocked = true;
    this.lastCheckFrame = this.framesDecoded;
    this.lastCheckHeard = this.recentSounds.total;

    const replay = this.recentSounds.from(from);
    follower.tracker.feed(replay);
    const found: EngineEvent =
      relocated && before
        ? { type: 'relocated', from: before, to: place }
        : { type: 'located', ...place, replayed: replay.length };
    return [found, ...this.report(follower, false)];
  }

  private newTracer(surah: number, word: number) {
    const { table } = this.index;
    const window = this.window?.surah === surah ? this.window : null;
    const tracer = new VerdictTracer(
      new Tracker(this.corpus, table, surah, word, this.cfg, window),
      table,
      this.cfg,
    );
    tracer.posteriors = this.posteriors;
    return tracer;
  }

  private configureTracer(tracer: VerdictTracer | null) {
    if (!tracer) return;
    tracer.anchorAyahEnd = this.correction ? this.cfg.anchorAyahEnd : 0;
    tracer.posteriors = this.posteriors;
    tracer.slips = this.slips;
  }

  private report(follower: Follower, fresh: boolean) {
    const { events, progressed } = follower.report(fresh, this.settled);
    if (progressed) this.lastProgressFrame = this.framesDecoded;
    return events;
  }

  private follow(follower: Follower, heard: readonly HeardChar[]): EngineEvent[] {
    follower.tracker.feed(heard);
    if (this.window && heard.length > 0 && this.recentSounds.endWithPreamble) {
      // The reciter begins again: restarts the waits after which they count as silent or lost.
      this.lastProgressFrame = this.framesDecoded;
      follower.reportedLost = false;
    }
    const events = [...this.report(follower, heard.length > 0), ...follower.reportLost()];
    if (this.framesDecoded - this.lastCheckFrame >= this.cfg.relocateEveryFrames) {
      const elsewhere = this.checkSurah(follower);
      if (elsewhere) return [...events, ...this.lock(elsewhere, true)];
      const { maxStruggles } = this.cfg;
      if (maxStruggles > 0 && follower.struggles >= maxStruggles) {
        follower.struggles = 0;
        return [...events, this.idle('lost')];
      }
    }
    const silent = this.framesDecoded - this.lastProgressFrame >= this.cfg.idleFrames;
    return silent ? [...events, this.idle('silent')] : events;
  }

  private idle(reason: 'lost' | 'silent'): EngineEvent {
    this.lastProgressFrame = this.framesDecoded;
    return { type: 'idle', reason };
  }

  /** Checks now and then whether the reciter is still in this surah. Returns the place in another one, or null. */
  private checkSurah(follower: Follower): Start | null {
    const fresh = this.recentSounds.total > this.lastCheckHeard;
    this.lastCheckFrame = this.framesDecoded;
    this.lastCheckHeard = this.recentSounds.total;
    if (this.stay || this.window) {
      follower.struggles = 0;
      return null;
    }
    const elsewhere = this.findOtherSurah(follower);
    if (!elsewhere && fresh)
      follower.struggles = follower.tracker.lost || follower.isHeld ? follower.struggles + 1 : 0;
    return elsewhere;
  }

  /** Two checks in a row must name the same ayah, and it must fit much better than the surah that is followed. */
  private findOtherSurah(follower: Follower): Start | null {
    const { lostRate, relocateMaxDistance, relocateRateMargin, relocateQueryChars, searchMinChars } =
      this.cfg;
    if (this.recentSounds.length < searchMinChars) return null;
    const { heardBefore } = follower;
    follower.heardBefore = this.recentSounds.last(relocateQueryChars);
    const rate = follower.tracker.costRate();
    if (rate === null || rate < lostRate) return null;
    const { hit, start } = this.recentSounds.search(relocateQueryChars, null, 1);
    if (!hit || hit.surah === follower.tracker.surah) return null;
    if (hit.distance > relocateMaxDistance || hit.distance + relocateRateMargin > rate) return null;
    const [before] = this.index.search(heardBefore, null, 1).hits;
    const repeated = before?.surah === hit.surah && before.ayah === hit.ayah;
    return repeated ? { word: hit.wordIndex, from: start } : null;
  }
}

const within = ({ firstWord, endWord }: ExpectedWindow, word: number) => word >= firstWord && word < endWord;
