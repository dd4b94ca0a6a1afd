import { surahName } from '@/core/player/texts';
import { mushafAyah } from '@/core/quran/script-verse';
import type { QuranText } from '@/core/quran/text';
import type { TextKey } from '@/core/text/en';
import type { I18n } from '@/core/text/i18n';
import { heardTokens } from './heard-words';
import type { ListenerState } from './listener-state';

// What the screen shows while the app follows any recitation.

export type FreeView = {
  status: string;
  prompt: { text: string; grave: boolean } | null;
  /** Null until the ayah is known. */
  place: FreePlace | null;
};

type FreePlace = {
  surah: number;
  ayah: number;
  name: string;
  ref: string;
  tokens: readonly string[];
  /** Whether the tokens need the mushaf's font. */
  mushaf: boolean;
  /** Tokens before this were heard. */
  heard: number;
  next: { label: string; text: string; mushaf: boolean } | null;
};

/** How many words ahead of the reciter are highlighted. */
export const AHEAD = 8;
const NEXT_WORDS = 8;
/** How long a mistake is shown. */
const SLIP_SECONDS = 8;

const ENGINE: Record<ListenerState['engine'], TextKey> = {
  searching: 'listen.searching',
  located: 'listen.located',
  relocated: 'listen.relocated',
  twin: 'listen.twin',
  lost: 'listen.lost',
  'idle(lost)': 'listen.lost',
  'idle(silent)': 'listen.idle',
};

export const freeView = (state: ListenerState, text: QuranText, i18n: I18n): FreeView => ({
  status: statusText(state, i18n),
  prompt: promptOf(state, i18n),
  place: state.surah > 0 && state.ayah > 0 ? placeOf(state, text, i18n) : null,
});

function statusText({ phase, engine, error }: ListenerState, { t }: I18n): string {
  switch (phase) {
    case 'loading':
      return t('listen.loading');
    case 'error':
      return t(`listen.error.${error ?? 'feed'}`);
    case 'stopping':
    case 'stopped':
      return t('listen.stopped');
    case 'listening':
      return t(ENGINE[engine]);
    default:
      return '';
  }
}

function promptOf({ prompt, stalled, quietFor, elapsedSeconds }: ListenerState, i18n: I18n) {
  if (prompt?.kind === 'stall') {
    const seconds = `${decimal(quietFor, 1, i18n)} s`;
    return stalled ? { text: i18n.t('listen.stall', { seconds }), grave: false } : null;
  }
  if (!prompt || elapsedSeconds - prompt.t >= SLIP_SECONDS) return null;
  const { kind } = prompt;
  const slip = kind === 'skip' || kind === 'jump' || kind === 'lost' || kind === 'flag';
  return slip ? { text: i18n.t(`listen.prompt.${kind}`), grave: true } : null;
}

function placeOf(
  { surah, ayah, ayahWords, wordIndex }: ListenerState,
  text: QuranText,
  i18n: I18n,
): FreePlace {
  const { t, number } = i18n;
  const words = shownWords(text, surah, ayah);
  const shown = mushafAyah(text, surah, ayah, words);
  const nextWords = shownWords(text, surah, ayah + 1);
  const next = mushafAyah(text, surah, ayah + 1, nextWords);
  const more = nextWords.length > NEXT_WORDS ? ' …' : '';
  return {
    surah,
    ayah,
    name: surahName(surah),
    ref: `${number(surah)}:${number(ayah)}`,
    tokens: shown.tokens,
    mushaf: shown.own,
    heard: heardTokens(ayahWords, words, wordIndex),
    next:
      nextWords.length > 0
        ? {
            label: `${t('listen.next')} · ${number(ayah + 1)}`,
            text: next.tokens.slice(0, NEXT_WORDS).join(' ') + more,
            mushaf: next.own,
          }
        : null,
  };
}

/** An ayah's words, with the signs between them. */
export const shownWords = (text: QuranText, surah: number, ayah: number) =>
  text.ayah('ar', surah, ayah).split(' ').filter(Boolean);

type Figure = { label: string; value: string; warns: boolean };

/** How well the phone keeps up with the reciter. */
export function engineFigures(state: ListenerState, { place }: FreeView, i18n: I18n): Figure[] {
  const { t, number } = i18n;
  const whole = (value: number) => number(Math.round(value));
  const exact = (value: number, digits = 1) => decimal(value, digits, i18n);
  const figure = (key: TextKey, value: string | false, warns = false): Figure => ({
    label: t(key),
    value: value || '—',
    warns,
  });
  const fed = state.chunks > 0;
  const { feedMsAvg, feedMsMax, chunks, audioSeconds, elapsedSeconds, lockSeconds, loadMs } = state;
  const engine =
    state.modelMs === null
      ? t('listen.n.engine.js')
      : t('listen.n.engine.native', { ms: whole(state.modelMs) });
  const figures = [
    figure('listen.n.engine', loadMs > 0 && engine),
    figure(
      'listen.n.chunk',
      fed && `${whole(feedMsAvg)} ms · max ${whole(feedMsMax)} ms · ${number(chunks)}`,
    ),
    figure('listen.n.rtf', fed && exact(state.rtf, 3), state.rtf > 0.8),
    figure('listen.n.backlog', fed && `${exact(state.backlogSeconds)} s`, state.backlogSeconds > 2),
    figure('listen.n.audio', fed && `${exact(audioSeconds)} s · ${exact(elapsedSeconds)} s`),
    figure('listen.n.lock', lockSeconds !== null && `${exact(lockSeconds)} s`),
    figure('listen.n.lost', fed && `${number(state.lost)} · ${number(state.relocated)}`),
    figure('listen.n.twins', fed && `${number(state.twinWatches)} · ${number(state.twinJumps)}`),
    figure('listen.n.load', loadMs > 0 && `${whole(loadMs)} ms`),
  ];
  if (state.totalWords > 0) {
    const counts = { word: number(state.wordIndex + 1), count: number(state.totalWords) };
    const value = `${number(place?.heard ?? 0)} / ${number(place?.tokens.length ?? 0)}`;
    figures.push({ label: t('listen.word', counts), value, warns: false });
  }
  return figures;
}

const decimal = (value: number, digits: number, { number }: I18n) =>
  value.toFixed(digits).replace(/\d/g, (digit) => number(Number(digit)));
