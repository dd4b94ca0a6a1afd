import type { Config } from '../config';
import type { CorrectionController } from '../correcting/controller';
import type { CorrectionIssue } from '../correcting/issues';
import { RecitationEngine } from '../engine/engine';
import type { EngineEvent } from '../engine/events';
import type { QuranCorpus } from '../quran/corpus';
import type { CostTable } from '../quran/costs';
import type { Passage, WordPlace } from '../quran/places';
import type { QuranIndex } from '../quran/search';
import { type FallbackMatch, wholeAyahFallback } from '../quran/whole-ayah';
import type { CtcToken } from '../sound/decoder';
import { type CheckedRecitation, Corrections } from './corrections';
import { type DebugEvent, type SessionEvent, twoDecimals } from './events';
import { type RecitationFacts, type StructuralOptions, StructuralWatch } from './structural';
import {
  type AyahTally,
  ayahConfidence,
  ayahKey,
  ayahMeetsGate,
  bridgeGapAyahs,
  buildFinalSequence,
  newlyEligibleAyahs,
  type Tallies,
  wasRecited,
  wordProgressFromCursor,
} from './tallies';
import { TallyCounter } from './tally-counter';
import { toVerseMatch, type VerseTexts } from './verse-texts';

/** What a recitation needs of its session, which outlasts it. */
export type RecitalSession = {
  readonly cfg: Config;
  readonly corpus: QuranCorpus;
  readonly table: CostTable;
  readonly index: QuranIndex;
  readonly texts: VerseTexts;
  readonly controller: CorrectionController;
  readonly expected: Passage | null;
  readonly framesDecoded: number;
  readonly settings: {
    readonly minWordFraction: number;
    readonly stayOnSurah: boolean;
    readonly enableFallback: boolean;
    readonly fallbackMaxDistance: number;
    readonly allowGaps: boolean;
    readonly gapMaxWords: number;
    readonly debug: boolean;
  };
  /** The frame at which the current sound began, or null between sounds. */
  readonly pendingFrame: number | null;
  readonly structural: StructuralOptions | null;
  /** Sets an engine up for the session's mode. */
  configureEngine(engine: RecitationEngine): void;
  resetDecoder(): void;
};

const FOLLOWED_WORDS = 4;

/** One recitation, from a reset to the next: turns what is heard into events. */
export class Recital implements CheckedRecitation {
  engine: RecitationEngine;
  cursor: WordPlace | null = null;
  stopping = false;
  transcript = '';
  readonly matched = new Set<string>();
  readonly corrections: Corrections;
  /** Finds mistakes that only the whole recitation shows. Null if switched off. */
  structure: StructuralWatch | null = null;

  private lastFallback: FallbackMatch | null = null;
  private readonly counter: TallyCounter;

  constructor(private readonly session: RecitalSession) {
    this.counter = new TallyCounter((surah, ayah) => session.corpus.ayahWordCount(surah, ayah));
    this.engine = this.newEngine();
    this.corrections = new Corrections(session.controller, session.corpus, session.cfg, this);
    this.watchStructure();
  }

  watchStructure() {
    const { structural, corpus, controller } = this.session;
    this.structure = structural && new StructuralWatch(structural, corpus, controller);
  }

  get expected() {
    return this.session.expected;
  }

  get framesDecoded() {
    return this.session.framesDecoded;
  }

  get tallies(): AyahTally[] {
    return [...this.counter.counted.values()].sort((one, other) => one.firstSeen - other.firstSeen);
  }

  /** The ayahs that count as recited. */
  get verses(): AyahTally[] {
    const { minWordFraction, allowGaps, gapMaxWords } = this.session.settings;
    const recited = this.tallies.filter((tally) => ayahMeetsGate(tally, minWordFraction));
    return allowGaps ? bridgeGapAyahs(recited, this.tallies, gapMaxWords) : recited;
  }

  /**
   * The recited ayahs up to the last sound. Leaves out those of which half the words are missing: the reciter said
   * another ayah that sounds alike.
   */
  get recited(): AyahTally[] {
    const eligible = newlyEligibleAyahs(this.soFar, new Set(), this.session.settings.minWordFraction);
    return eligible.filter(wasRecited);
  }

  /** Handles the sounds of one step, possibly none. */
  consumeTokens(tokens: readonly CtcToken[]): SessionEvent[] {
    const { practiceEngine } = this.corrections;
    if (practiceEngine) return this.corrections.retry(practiceEngine, tokens);
    for (const { sym } of tokens) this.transcript += sym;
    const events = [
      ...this.engine.feed(tokens, this.framesDecoded).flatMap((event) => this.handle(event)),
      ...this.emitNewMatches(this.soFar),
      ...this.corrections.observe(),
      ...this.checkStructure((structure) => structure.tick(this.facts, false)),
    ];
    if (tokens.length) events.push({ type: 'raw_transcript', text: this.transcript, confidence: 1 });
    return events;
  }

  /** Ends the recitation, after its last sound. */
  finish(): SessionEvent[] {
    const events = this.corrections.settleCorrection();
    this.countWords();
    events.push(...this.emitNewMatches(this.counter.counted));
    // A reciter who was followed into an ayah and stopped there has recited no other one, however short.
    const followed = this.matched.size > 0 || this.tallies.some(({ ok }) => ok >= FOLLOWED_WORDS);
    const fallback = this.session.settings.enableFallback && !followed ? this.fallbackSearch() : null;
    if (fallback) events.push(...this.takeFallback(fallback));
    events.push(...this.checkStructure((structure) => structure.tick(this.facts, true)));

    const { verses } = buildFinalSequence(this.tallies, fallback, this.session.settings.minWordFraction);
    const sure = verses.map((verse) => ({ ...verse, confidence: Math.min(1, verse.confidence) }));
    const confidence = sure.reduce((sum, verse) => sum + verse.confidence, 0) / Math.max(1, sure.length);
    events.push({ type: 'final_sequence', verses: sure, confidence: twoDecimals(confidence) });
    events.push({ type: 'raw_transcript', text: this.transcript, confidence });
    return events;
  }

  /** Call this after the controller accepted an action. `goesOn`: the reciter was never stopped. */
  correct(goesOn = false): SessionEvent[] {
    const { phase, issue, resume } = this.session.controller.state;
    this.corrections.endRetry();
    if (phase === 'retrying' && issue) {
      const engine = new RecitationEngine(this.session.corpus, this.session.index, this.session.cfg);
      engine.setStayOnSurah(true);
      this.session.configureEngine(engine);
      this.corrections.startRetry(engine, issue);
    }
    if (phase === 'idle' && resume && !goesOn) {
      this.engine = this.newEngine();
      this.engine.track(resume.surah, resume.ayah, resume.word);
      this.cursor = resume;
    }
    const queued = phase === 'idle' ? this.checkStructure((structure) => structure.raise(this.facts)) : [];
    return [this.corrections.correctionMessage(), ...queued];
  }

  /** Counts the words that the engine follows. */
  countWords() {
    const { tracer } = this.engine;
    if (tracer) this.counter.count(tracer);
  }

  /** The counted words, and those that the engine is following. */
  private get soFar(): Tallies {
    return this.counter.countedWith(this.engine.tracer);
  }

  private checkStructure(look: (structure: StructuralWatch) => CorrectionIssue | null): SessionEvent[] {
    const issue = this.structure && look(this.structure);
    return issue ? this.corrections.reportIssue(issue) : [];
  }

  private get facts(): RecitationFacts {
    const { expected, framesDecoded, pendingFrame, settings } = this.session;
    return {
      expected,
      framesDecoded,
      pendingFrame,
      cursor: this.cursor,
      wasRaised: (key) => this.corrections.wasRaised(key),
      ayahs: (final) => {
        if (!final) return newlyEligibleAyahs(this.soFar, new Set(), settings.minWordFraction);
        const { verses, lastFallback } = this;
        return verses.length || !lastFallback ? verses : [lastFallback];
      },
    };
  }

  private newEngine() {
    const { corpus, index, cfg, settings, expected } = this.session;
    const engine = new RecitationEngine(corpus, index, cfg);
    engine.setStayOnSurah(settings.stayOnSurah);
    engine.onBeforeRelocate = () => this.countWords();
    this.session.configureEngine(engine);
    engine.setExpected(expected);
    return engine;
  }

  private handle(event: EngineEvent): SessionEvent[] {
    const events = this.reactTo(event);
    const isProgress = event.type === 'cursor' || event.type === 'verdicts';
    return isProgress
      ? events
      : [...events, ...this.debug({ event: event.type, data: event } as DebugDetails)];
  }

  private reactTo(event: EngineEvent): SessionEvent[] {
    switch (event.type) {
      case 'cursor':
        this.cursor = { surah: event.surah, ayah: event.ayah, word: event.word };
        return this.wordProgress(this.cursor);
      case 'verdicts':
        return this.cursor ? this.wordProgress(this.cursor) : [];
      case 'lost':
        this.session.controller.clearEvidence();
        return [];
      case 'relocated':
        this.corrections.startAnew();
        return [];
      case 'located': {
        this.corrections.startAnew();
        const { surah, ayah } = event;
        const candidate = { surah, ayah, confidence: 0.5, rank: 0, source: 'discovery' };
        return [{ type: 'verse_candidate', candidates: [candidate], stable: false, final_flush: false }];
      }
      case 'completed':
        return this.pause(true);
      case 'idle':
        return this.pause(event.reason === 'silent');
      default:
        return [];
    }
  }

  /** Starts a new search when the reciter has paused or is lost. */
  private pause(settles: boolean): SessionEvent[] {
    const events = settles ? this.corrections.settleCorrection() : [];
    this.corrections.startAnew();
    this.countWords();
    events.push(...this.emitNewMatches(this.counter.counted));
    this.engine.startSearch();
    this.session.resetDecoder();
    this.cursor = null;
    return events;
  }

  private wordProgress(cursor: WordPlace): SessionEvent[] {
    const verdicts = this.engine.tracer?.verdicts(true) ?? [];
    const words = this.session.corpus.ayahWordCount(cursor.surah, cursor.ayah);
    return [wordProgressFromCursor(cursor, verdicts, words)];
  }

  private emitNewMatches(tallies: Tallies): SessionEvent[] {
    const recited = newlyEligibleAyahs(tallies, this.matched, this.session.settings.minWordFraction);
    const matches = recited.map((tally) => this.verseMatch(tally));
    return [...matches, ...recited.flatMap((tally) => this.corrections.checkAyahGap(tally))];
  }

  private verseMatch(tally: AyahTally): SessionEvent {
    this.matched.add(ayahKey(tally));
    return toVerseMatch(this.session.texts, tally, Math.min(1, ayahConfidence(tally)));
  }

  private fallbackSearch() {
    const { corpus, table, cfg, settings } = this.session;
    return wholeAyahFallback(
      this.transcript,
      corpus,
      table,
      cfg.searchMinChars,
      settings.fallbackMaxDistance,
    );
  }

  private takeFallback(found: FallbackMatch): SessionEvent[] {
    const tally = this.counter.addAyah(found);
    this.lastFallback = found;
    return [this.verseMatch(tally), ...this.debug({ event: 'fallback', data: { ...found } })];
  }

  private debug(details: DebugDetails): SessionEvent[] {
    return this.session.settings.debug ? [{ type: 'debug', at: Date.now(), ...details }] : [];
  }
}

type DebugDetails = DebugEvent extends infer Event
  ? Event extends DebugEvent
    ? Omit<Event, 'type' | 'at'>
    : never
  : never;
