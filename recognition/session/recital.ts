import type { Config } from '../config';
import type { CorrectionController } from '../correcting/controller';
import type { CorrectionIssue } from '../correcting/issues';
import { RecitationEngine } from '../engine/engine';
import type { EngineEvent } from '../engine/events';
import type { VerdictTracer } from '../judging/verdicts';
import type { QuranCorpus } from '../quran/corpus';
import type { CostTable } from '../quran/costs';
import type { Passage, WordPlace } from '../quran/places';
import type { QuranIndex } from '../quran/search';
import { type AyahIds, closestAyah, type FallbackMatch } from '../quran/whole-ayah';
import type { CtcToken } from '../sound/decoder';
import { Corrections, type Watched } from './corrections';
import { type DebugEvent, type SessionEvent, twoDecimals } from './events';
import { type Heard, type StructuralOptions, StructuralWatch } from './structural';
import {
  type AyahTally,
  accumulateSnapshot,
  ayahConfidence,
  ayahKey,
  ayahMeetsGate,
  bridgeGapAyahs,
  buildFinalSequence,
  mergeTallies,
  newlyEligibleAyahs,
  snapshotTallies,
  type Tallies,
  wasRecited,
  wordProgressFromCursor,
} from './tallies';
import { toVerseMatch, type VerseTexts } from './verse-texts';

/** What outlasts a recitation: the session that it belongs to. */
export type Host = {
  readonly cfg: Config;
  readonly corpus: QuranCorpus;
  readonly table: CostTable;
  readonly index: QuranIndex;
  readonly ayahIds: readonly AyahIds[];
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
  /** Frame at which the sound began that isn't over yet. */
  readonly pendingFrame: number | null;
  readonly structural: StructuralOptions | null;
  /** Gives an engine what the mode asks for. */
  equip(engine: RecitationEngine): void;
  resetDecoder(): void;
};

const FOLLOWED_WORDS = 4;

type Counted = { readonly tracer: VerdictTracer; readonly tallies: Tallies };

/** One recitation, from a reset to the next: what was heard in it, and what there is to tell. */
export class Recital implements Watched {
  engine: RecitationEngine;
  cursor: WordPlace | null = null;
  stopping = false;
  transcript = '';
  readonly matched = new Set<string>();
  readonly corrections: Corrections;
  /** Looks at the recitation as a whole, where that is asked for. */
  structure: StructuralWatch | null = null;

  private lastFallback: FallbackMatch | null = null;
  private readonly kept = new Map<string, AyahTally>();
  /** The words counted last. They stay apart from the rest for as long as the same tracer may count them again. */
  private last: Counted | null = null;
  private followed: Counted | null = null;

  constructor(private readonly host: Host) {
    this.engine = this.newEngine();
    this.corrections = new Corrections(host.controller, host.corpus, host.cfg, this);
    this.watchStructure();
  }

  watchStructure() {
    const { structural, corpus, controller } = this.host;
    this.structure = structural && new StructuralWatch(structural, corpus, controller);
  }

  get expected() {
    return this.host.expected;
  }

  get framesDecoded() {
    return this.host.framesDecoded;
  }

  get tallies(): AyahTally[] {
    return [...this.counted.values()].sort((one, other) => one.firstSeen - other.firstSeen);
  }

  /** The ayahs that count as recited. */
  get verses(): AyahTally[] {
    const { minWordFraction, allowGaps, gapMaxWords } = this.host.settings;
    const recited = this.tallies.filter((tally) => ayahMeetsGate(tally, minWordFraction));
    return allowGaps ? bridgeGapAyahs(recited, this.tallies, gapMaxWords) : recited;
  }

  /**
   * The same up to the last sound. What seemed to be one ayah may have turned out to be another that sounds alike: then
   * half of its words are missing.
   */
  get recited(): AyahTally[] {
    const eligible = newlyEligibleAyahs(this.soFar, new Set(), this.host.settings.minWordFraction);
    return eligible.filter(wasRecited);
  }

  /** Takes the sounds that were heard in a step, possibly none. */
  consumeTokens(tokens: readonly CtcToken[]): SessionEvent[] {
    const { practiceEngine } = this.corrections;
    if (practiceEngine) return this.corrections.retry(practiceEngine, tokens);
    for (const { sym } of tokens) this.transcript += sym;
    const events = [
      ...this.engine.feed(tokens, this.framesDecoded).flatMap((event) => this.handle(event)),
      ...this.emitNewMatches(this.soFar),
      ...this.corrections.observe(),
      ...this.checkStructure((structure) => structure.tick(this.heard, false)),
    ];
    if (tokens.length) events.push({ type: 'raw_transcript', text: this.transcript, confidence: 1 });
    return events;
  }

  /** The end of the recitation, after its last sound. */
  finish(): SessionEvent[] {
    const events = this.corrections.settleCorrection();
    this.countWords();
    events.push(...this.emitNewMatches(this.counted));
    // Who was followed into an ayah and stopped there has recited no other one, however short.
    const followed = this.matched.size > 0 || this.tallies.some(({ ok }) => ok >= FOLLOWED_WORDS);
    const fallback = this.host.settings.enableFallback && !followed ? this.fallbackSearch() : null;
    if (fallback) events.push(...this.takeFallback(fallback));
    events.push(...this.checkStructure((structure) => structure.tick(this.heard, true)));

    const { verses } = buildFinalSequence(this.tallies, fallback, this.host.settings.minWordFraction);
    const sure = verses.map((verse) => ({ ...verse, confidence: Math.min(1, verse.confidence) }));
    const confidence = sure.reduce((sum, verse) => sum + verse.confidence, 0) / Math.max(1, sure.length);
    events.push({ type: 'final_sequence', verses: sure, confidence: twoDecimals(confidence) });
    events.push({ type: 'raw_transcript', text: this.transcript, confidence });
    return events;
  }

  /** What follows from an action on an open correction that the controller has accepted; `goesOn` for a mere notice. */
  correct(goesOn = false): SessionEvent[] {
    const { phase, issue, resume } = this.host.controller.state;
    this.corrections.endRetry();
    if (phase === 'retrying' && issue) {
      const engine = new RecitationEngine(this.host.corpus, this.host.index, this.host.cfg);
      engine.setStayOnSurah(true);
      this.host.equip(engine);
      this.corrections.startRetry(engine, issue);
    }
    if (phase === 'idle' && resume && !goesOn) {
      this.engine = this.newEngine();
      this.engine.track(resume.surah, resume.ayah, resume.word);
      this.cursor = resume;
    }
    const queued = phase === 'idle' ? this.checkStructure((structure) => structure.raise(this.heard)) : [];
    return [this.corrections.correctionMessage(), ...queued];
  }

  /** Counts the words that the engine follows; anew when they were counted before. */
  countWords() {
    const { tracer } = this.engine;
    if (!tracer) return;
    if (this.last?.tracer !== tracer) this.keepLast();
    this.last = { tracer, tallies: this.tally(tracer) };
  }

  private keepLast() {
    if (this.last) accumulateSnapshot(this.kept, this.last.tallies);
    this.last = null;
  }

  private get counted(): Tallies {
    return this.last ? mergeTallies(this.kept, this.last.tallies) : this.kept;
  }

  /** What was counted, with the words that the engine follows just now. */
  private get soFar(): Tallies {
    const { tracer } = this.engine;
    if (!tracer) return this.counted;
    return mergeTallies(this.last?.tracer === tracer ? this.kept : this.counted, this.tally(tracer));
  }

  /** All ayahs since this tracer began. It only tells of the last ones; those before them stay as they were told. */
  private tally(tracer: VerdictTracer): Tallies {
    const before = this.followed?.tracer === tracer ? this.followed.tallies : new Map<string, AyahTally>();
    const verdicts = tracer.verdicts(true);
    const now = snapshotTallies(verdicts, (surah, ayah) => this.host.corpus.ayahWordCount(surah, ayah));
    const [first] = verdicts;
    const tallies = new Map(
      [...before].filter(([, { ayah }]) => tracer.hasMore && (!first || ayah < first.ayah)),
    );
    for (const [key, tally] of now) {
      const known = before.get(key);
      // Whoever goes back may say it again only in part: it was recited all the same.
      const stands = known && tracer.wentBack && wasRecited(known) && !wasRecited(tally);
      const firstSeen = known?.firstSeen ?? before.size + tally.firstSeen;
      tallies.set(key, stands ? known : { ...tally, firstSeen });
    }
    this.followed = { tracer, tallies };
    return tallies;
  }

  private checkStructure(look: (structure: StructuralWatch) => CorrectionIssue | null): SessionEvent[] {
    const issue = this.structure && look(this.structure);
    return issue ? this.corrections.took(issue) : [];
  }

  private get heard(): Heard {
    const { expected, framesDecoded, pendingFrame, settings } = this.host;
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
    const { corpus, index, cfg, settings, expected } = this.host;
    const engine = new RecitationEngine(corpus, index, cfg);
    engine.setStayOnSurah(settings.stayOnSurah);
    engine.onBeforeRelocate = () => this.countWords();
    this.host.equip(engine);
    engine.setExpected(expected);
    return engine;
  }

  private handle(event: EngineEvent): SessionEvent[] {
    const events = this.reactTo(event);
    const told = event.type === 'cursor' || event.type === 'verdicts';
    return told ? events : [...events, ...this.debug({ event: event.type, data: event } as Told)];
  }

  private reactTo(event: EngineEvent): SessionEvent[] {
    switch (event.type) {
      case 'cursor':
        this.cursor = { surah: event.surah, ayah: event.ayah, word: event.word };
        return this.wordProgress(this.cursor);
      case 'verdicts':
        return this.cursor ? this.wordProgress(this.cursor) : [];
      case 'lost':
        this.host.controller.clearEvidence();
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

  /** The reciter has paused or is lost: looks for them anew. */
  private pause(settles: boolean): SessionEvent[] {
    const events = settles ? this.corrections.settleCorrection() : [];
    this.corrections.startAnew();
    this.countWords();
    events.push(...this.emitNewMatches(this.counted));
    this.engine.startSearch();
    this.host.resetDecoder();
    this.cursor = null;
    return events;
  }

  private wordProgress(cursor: WordPlace): SessionEvent[] {
    const verdicts = this.engine.tracer?.verdicts(true) ?? [];
    const words = this.host.corpus.ayahWordCount(cursor.surah, cursor.ayah);
    return [wordProgressFromCursor(cursor, verdicts, words)];
  }

  private emitNewMatches(tallies: Tallies): SessionEvent[] {
    const recited = newlyEligibleAyahs(tallies, this.matched, this.host.settings.minWordFraction);
    const matches = recited.map((tally) => this.match(tally));
    return [...matches, ...recited.flatMap((tally) => this.corrections.checkAyahGap(tally))];
  }

  private match(tally: AyahTally): SessionEvent {
    this.matched.add(ayahKey(tally));
    return toVerseMatch(this.host.texts, tally, Math.min(1, ayahConfidence(tally)));
  }

  private fallbackSearch() {
    const { ayahIds, table, cfg, settings } = this.host;
    return closestAyah(this.transcript, ayahIds, table, cfg.searchMinChars, settings.fallbackMaxDistance);
  }

  private takeFallback(found: FallbackMatch): SessionEvent[] {
    const { surah, ayah } = found;
    this.keepLast();
    const words = this.host.corpus.ayahWordCount(surah, ayah);
    const counts = { ok: words, unsure: 0, wrong: 0, skipped: 0, pending: 0 };
    const tally = { surah, ayah, ...counts, words, firstSeen: this.kept.size };
    this.kept.set(ayahKey(found), tally);
    this.lastFallback = found;
    return [this.match(tally), ...this.debug({ event: 'fallback', data: { ...found } })];
  }

  private debug(told: Told): SessionEvent[] {
    return this.host.settings.debug ? [{ type: 'debug', at: Date.now(), ...told }] : [];
  }
}

type Told = DebugEvent extends infer Event
  ? Event extends DebugEvent
    ? Omit<Event, 'type' | 'at'>
    : never
  : never;
