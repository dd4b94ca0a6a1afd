import type { WordVerdict } from '../judging/verdict';
import type { CorrectionIssue, IssueKind } from './issues';

export type CorrectionThresholds = {
  readonly [Key in keyof typeof DEFAULT_CORRECTION_THRESHOLDS]: (typeof DEFAULT_CORRECTION_THRESHOLDS)[Key];
};

export const DEFAULT_CORRECTION_THRESHOLDS = {
  // By comparing what was heard with the word
  vowelMargin: 0.05,
  vowelWordMargin: 0.8,
  omissionMaxHeard: 1,
  substitutionDistance: 0.6,

  // By how the word was pronounced; nothing reaches minus infinity, so this rule rests
  gopFlag: -Infinity,
  gopAnchor: -1,
  gopOnWrong: true,
  gopOnSkipped: false,
  gopOmission: false,
  gopSubstitution: true,
  gopNoneMargin: 2,
  gopNoneMin: -3,
  gopLocalMin: true,
  gopPersistFrames: 12,

  // Said twice
  repetitionGain: 5,
  repetitionMode: 'note' as 'off' | 'note' | 'error',

  // By the slip head; rests unless one is at work
  slipFlag: Infinity,

  // At a pause
  settle: true,
  settleGop: false,
};

type IssueRule = 'aligner' | 'gop' | 'repetition' | 'slip';
export type RuledIssue = { readonly issue: CorrectionIssue; readonly rule: IssueRule };

/** A word with those beside it, which must be of the same ayah. */
type Trio = { readonly word: WordVerdict; readonly before: WordVerdict; readonly after: WordVerdict };
type Rule = (trio: Trio, thresholds: CorrectionThresholds) => IssueKind | null | false;

/** Words that may have been recited wrongly. */
export const possibleWordIssues = (
  verdicts: readonly WordVerdict[],
  thresholds: Partial<CorrectionThresholds> = {},
): CorrectionIssue[] =>
  ruledWordIssues(verdicts, { ...DEFAULT_CORRECTION_THRESHOLDS, ...thresholds }).map(({ issue }) => issue);

/** Returns the issues with the rule that found each. An ayah's first and last word can only be left out. */
export function ruledWordIssues(
  verdicts: readonly WordVerdict[],
  thresholds: CorrectionThresholds,
): RuledIssue[] {
  const byWord = new Map(verdicts.map((verdict) => [verdict.wordIndex, verdict]));
  return verdicts.flatMap((verdict) => {
    const { surah, ayah, word, wordIndex } = verdict;
    if (verdict.isAwaited) return [];
    const issue = (rule: IssueRule, kind: IssueKind) => [
      { rule, issue: { surah, ayah, word, wordIndex, kind } },
    ];
    if (verdict.leftOut)
      return verdict.leftOut === 'word' && !isFaint(verdict) ? issue('aligner', 'possible_omission') : [];
    const [before, after] = [byWord.get(wordIndex - 1), byWord.get(wordIndex + 1)];
    if (!before || !after || !sameAyah(before, verdict) || !sameAyah(after, verdict)) return [];
    for (const [rule, kindOf] of RULES) {
      const kind = kindOf({ word: verdict, before, after }, thresholds);
      if (kind) return issue(rule, kind);
    }
    return [];
  });
}

/** Below this score, the model found no trace of the word. */
const TRACES = -6;
/** Said, but too softly to be heard, as often after a breath. */
const isFaint = ({ gop = -Infinity }: WordVerdict) => gop > TRACES;

/** Shorter words are too easily misheard for others. */
const LEAST_SOUNDS = 7;

const byAlignment: Rule = ({ word, before, after }, thresholds) => {
  if (!isFirm(before) || !isFirm(after)) return null;
  const { state, distance, heardRatio, margin, sounds = LEAST_SOUNDS } = word;
  if (state === 'skipped')
    return word.leftOut !== null && heardRatio <= thresholds.omissionMaxHeard && 'possible_omission';
  if (state === 'wrong') {
    const clear = distance >= thresholds.substitutionDistance && margin >= 0.8 && sounds >= LEAST_SOUNDS;
    return clear && heardRatio >= 0.5 && heardRatio <= 1.5 && 'possible_substitution';
  }
  const vowel = word.vowelErrors >= 1 && word.vowelMargin >= thresholds.vowelMargin;
  const clear = margin >= thresholds.vowelWordMargin && isWhole(word);
  return state !== 'pending' && distance <= NEAR && vowel && clear && 'possible_vowel';
};

const byPronunciation: Rule = ({ word, before, after }, thresholds) => {
  const gop = gopOf(word);
  const looksAt =
    (word.state === 'wrong' && thresholds.gopOnWrong) ||
    (word.state === 'skipped' && thresholds.gopOnSkipped);
  if (!looksAt || gop === null || gop > thresholds.gopFlag) return null;
  const beside = [before, after];
  if (
    !beside.every(
      (one) => isFirm(one) || (one.state !== 'skipped' && atLeast(gopOf(one), thresholds.gopAnchor)),
    )
  )
    return null;
  if (thresholds.gopLocalMin && beside.some((one) => (gopOf(one) ?? 0) < gop)) return null;
  const { gopNone = -Infinity } = word;
  const silent = gopNone - gop >= thresholds.gopNoneMargin && gopNone >= thresholds.gopNoneMin;
  if (word.state === 'skipped' || silent) return thresholds.gopOmission && 'possible_omission';
  return thresholds.gopSubstitution && 'possible_substitution';
};

const byRepetition: Rule = ({ word, before, after }, { repetitionMode, repetitionGain, gopAnchor }) => {
  const repeated = ({ repGain = -Infinity }: WordVerdict) => repGain >= repetitionGain;
  const clear = atLeast(gopOf(word), gopAnchor) && isFirm(before) && !repeated(before) && !repeated(after);
  return repetitionMode !== 'off' && repeated(word) && clear && 'possible_repetition';
};

const bySlip: Rule = ({ word: { state, slip = Number.NaN, distance } }, { slipFlag }) => {
  if (slipFlag === Infinity || state === 'pending' || !(slip >= slipFlag)) return null;
  if (state === 'skipped') return 'possible_omission';
  return distance <= NEAR ? 'possible_vowel' : 'possible_substitution';
};

/** The first rule that finds something decides. */
const RULES: readonly (readonly [IssueRule, Rule])[] = [
  ['aligner', byAlignment],
  ['gop', byPronunciation],
  ['repetition', byRepetition],
  ['slip', bySlip],
];

const NEAR = 0.15;

const sameAyah = (one: WordVerdict, other: WordVerdict) =>
  one.surah === other.surah && one.ayah === other.ayah;

/** About as much was heard as the word has. */
const isWhole = ({ heardRatio }: WordVerdict) => heardRatio >= 0.75 && heardRatio <= 1.3;

/** Recited well beyond doubt. */
export const isFirm = (word: WordVerdict) =>
  word.state === 'ok' && word.distance <= NEAR && word.margin >= 0.55 && isWhole(word);

const gopOf = ({ state, gop }: WordVerdict) => (state === 'pending' || gop === undefined ? null : gop);
const atLeast = (gop: number | null, least: number) => gop !== null && gop >= least;
