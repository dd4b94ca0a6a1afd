import type { TasmiAyah, TasmiReport } from '@/core/hifz/report';
import { clamp } from '@/core/numbers';
import { mushafAyah } from '@/core/quran/script-verse';
import { SURAHS } from '@/core/quran/surahs';
import type { QuranText } from '@/core/quran/text';
import type { Portion } from '@/core/quran/units';
import type { TextKey } from '@/core/text/en';
import type { I18n } from '@/core/text/i18n';
import { shownWords } from './free-view';
import { heardTokens, wordAfter, wordAhead } from './heard-words';
import type { ListenerState } from './listener-state';
import { LADDER_KINDS, type Ladder, type RecitationPrompt } from './prompt-policy';
import { formatSeconds } from './report-view';

// What the screen shows while the app checks a recitation from memory.

export type CheckView = {
  /** "Listening · 1:05" */
  status: string;
  surah: string;
  /** The ayah that is being recited. */
  ayah: number;
  /** Its words, and those of the next one once it was recited. */
  tokens: readonly string[];
  /** One dash for each hidden word. */
  dashes: readonly { width: number; heard: boolean; hesitated: boolean }[];
  marks: readonly TasmiAyah['mark'][];
  counts: string;
  prompt: { slip: boolean; label: string; words: string; note: string; whole: boolean } | null;
  ladder: readonly { label: string; state: 'ahead' | 'now' | 'past' }[];
  /** The verdict on the previous ayah, for a person who listens along. */
  last: { mark: TasmiAyah['mark']; sign: string; line: string; words: string } | null;
};

/** How long a mistake is shown. */
const SLIP_SECONDS = 6;
const SLIP_WORDS = 3;
const DASH = { letter: 5, least: 16, most: 56 };

type CheckFacts = {
  state: ListenerState;
  range: Portion;
  /** The report so far; null before the check begins. */
  report: TasmiReport | null;
  ladder: Ladder;
  /** Whether missing words are played in the reciter's voice. */
  talqin: boolean;
};

/** The ayah of the portion that the listener is at. */
export const listenerAyah = ({ surah, ayah }: ListenerState, range: Portion) =>
  surah === range.surah ? clamp(ayah, range.from, range.to) : range.from;

/** The ayah that is being recited, with how many of its words were heard. */
export function currentAyah(state: ListenerState, range: Portion, text: QuranText) {
  const ayah = listenerAyah(state, range);
  const words = shownWords(text, range.surah, ayah);
  const here = state.surah === range.surah && state.ayah === ayah;
  return { ayah, words, heard: here ? heardTokens(state.ayahWords, words, state.wordIndex) : 0 };
}

export function checkView(facts: CheckFacts, text: QuranText, i18n: I18n): CheckView {
  const { state, range, report, ladder } = facts;
  const { t, number } = i18n;
  const { ayah, words, heard } = currentAyah(state, range, text);
  const hesitated = (report?.words ?? [])
    .filter((each) => each.ayah === ayah && each.kind === 'hesitated')
    .map(({ word }) => heardTokens(state.ayahWords, words, word));
  const { clean = 0, prompted = 0, corrected = 0 } = report ?? {};
  const drawn = (at: number) => mushafAyah(text, range.surah, at, shownWords(text, range.surah, at)).tokens;
  const said = heard > 0 && heard === words.length;
  return {
    status: statusOf(state, i18n),
    surah: SURAHS[range.surah - 1].name,
    ayah,
    tokens: said && ayah < range.to ? [...drawn(ayah), ...drawn(ayah + 1)] : drawn(ayah),
    dashes: words.map((word, at) => ({
      width: clamp(word.length * DASH.letter, DASH.least, DASH.most),
      heard: at < heard,
      hesitated: hesitated.includes(at),
    })),
    marks: report?.ayahs.map(({ mark }) => mark) ?? Array(range.to - range.from + 1).fill('unheard'),
    counts: t('hifz.counts', {
      recited: number(clean + prompted + corrected),
      prompted: number(prompted),
      corrected: number(corrected),
    }),
    prompt: promptOf(facts, ayah, text, i18n),
    ladder: ladder.map((seconds, at) => ({
      label: `${t('settings.secondsValue', { n: number(seconds) })}\n${t(`hifz.ladder.${LADDER_KINDS[at]}`)}`,
      state:
        !state.stalled || at >= state.ladderStep ? 'ahead' : at === state.ladderStep - 1 ? 'now' : 'past',
    })),
    last: lastOf(
      report?.ayahs.find((each) => each.ayah === ayah - 1),
      range.surah,
      text,
      i18n,
    ),
  };
}

function statusOf({ phase, engine, surah, elapsedSeconds }: ListenerState, i18n: I18n): string {
  const found = engine !== 'searching' && surah > 0;
  const status = phase === 'paused' ? 'hifz.paused' : found ? 'hifz.listening' : 'hifz.finding';
  return `${i18n.t(status)} · ${formatSeconds(elapsedSeconds, i18n)}`;
}

const isLadder = (kind: RecitationPrompt['kind']): kind is (typeof LADDER_KINDS)[number] =>
  (LADDER_KINDS as readonly string[]).includes(kind);

function promptOf(facts: CheckFacts, shown: number, text: QuranText, i18n: I18n): CheckView['prompt'] {
  const { state, range, ladder, talqin } = facts;
  const { prompt, stalled, elapsedSeconds, quietFor, ayahWords } = state;
  if (!prompt || prompt.kind === 'hesitate') return null;
  const { kind, surah, word, t: at } = prompt;
  const { t, number } = i18n;
  const seconds = (n: number) => t('settings.secondsValue', { n: number(Math.round(n)) });
  const ayah = surah === range.surah ? clamp(prompt.ayah, range.from, range.to) : shown;
  const plain = (at: number) => shownWords(text, range.surah, at);
  const some = (at: number, from: number, count?: number) =>
    mushafAyah(text, range.surah, at, plain(at))
      .tokens.slice(from, count && from + count)
      .filter(Boolean)
      .join(' ');

  if (!isLadder(kind)) {
    if (elapsedSeconds - at >= SLIP_SECONDS) return null;
    const words = some(ayah, Math.max(wordAfter(plain(ayah), word) - 1, 0), SLIP_WORDS);
    return { slip: true, label: t(`hifz.mark.${kind}`), words, note: '', whole: false };
  }
  if (!stalled) return null;
  const label = t('hifz.stalled', { seconds: seconds(quietFor) });
  const ahead = wordAhead({ ayah, word }, ayahWords, range.to, plain);
  const given = (count?: number) => some(ahead.ayah, ahead.word, count);
  const help = {
    tick: { words: '', note: '' },
    hint: {
      words: given(1),
      note: t(talqin ? 'hifz.ladder.inEar' : 'hifz.ladder.hintShown', { seconds: seconds(ladder[2]) }),
    },
    stall: { words: given(2), note: t('hifz.ladder.stallShown', { seconds: seconds(ladder[3]) }) },
    reveal: { words: given(), note: t('hifz.ladder.revealShown') },
  }[kind];
  return { slip: false, label, ...help, whole: kind === 'reveal' };
}

const VERDICTS: Record<Exclude<TasmiAyah['mark'], 'unheard'>, { sign: string; line: TextKey }> = {
  clean: { sign: '✓', line: 'hifz.ear.passed' },
  corrected: { sign: '✗', line: 'hifz.ear.corrected' },
  prompted: { sign: '?', line: 'hifz.ear.prompted' },
};

const HELP_KINDS = ['stall', 'peek', 'tick', 'hesitate', 'hint', 'reveal'];

function lastOf(last: TasmiAyah | undefined, surah: number, text: QuranText, i18n: I18n): CheckView['last'] {
  if (!last || last.mark === 'unheard') return null;
  const { ayah, mark } = last;
  const { sign, line } = VERDICTS[last.mark];
  const plain = shownWords(text, surah, ayah);
  const words = slipWords(last, plain, mushafAyah(text, surah, ayah, plain).tokens);
  return { mark, sign, line: i18n.t(line, { n: i18n.number(ayah) }), words };
}

/** Returns the word at which an ayah went wrong, with its neighbours. `drawn`: the plain words as they are shown. */
export function slipWords(
  { mark, events }: TasmiAyah,
  plain: readonly string[],
  drawn: readonly string[] = plain,
): string {
  const event =
    events.find(({ kind }) => !HELP_KINDS.includes(kind)) ??
    events.find(({ kind }) => kind !== 'tick' && kind !== 'hesitate');
  if (mark === 'clean' || !event) return '';
  const at = wordAfter(plain, event.word);
  const around = drawn.slice(Math.max(at - 1, 0), at + 2);
  return around.filter(Boolean).join(' ');
}
