import type { AyahPlace, WordPlace } from '@/recognition/quran/places';
import type { SessionEvent } from '@/recognition/session/events';

/** The recogniser's events that prompts and screens need. `t`: seconds of listening. */
export type RecitationMessage = { t: number } & (
  | ({ type: 'located' } & WordPlace)
  | { type: 'relocated'; from: AyahPlace; to: WordPlace }
  | { type: 'lost' }
  | { type: 'idle'; reason: 'lost' | 'silent' }
  | ({ type: 'cursor'; total: number } & WordPlace)
  | ({ type: 'verse'; confidence: number } & AyahPlace)
  /** All sounds heard so far. */
  | { type: 'phonemes'; text: string }
  | ({ type: 'flag'; kind: string } & WordPlace)
);

/** Turns an event of the recogniser into a message. Null if no screen or prompt needs it. */
export function fromSoruneMessage(event: SessionEvent, t: number): RecitationMessage | null {
  switch (event.type) {
    case 'debug':
      return fromEngine(event, t);
    case 'word_progress': {
      const { surah, ayah, word_index: word, total_words: total } = event;
      return { type: 'cursor', t, surah, ayah, word, total };
    }
    case 'verse_match': {
      const { surah, ayah, confidence } = event;
      return { type: 'verse', t, surah, ayah, confidence };
    }
    case 'raw_transcript':
      return event.text ? { type: 'phonemes', t, text: event.text } : null;
    case 'correction': {
      const { phase, issue } = event.state;
      if (phase !== 'error' || !issue) return null;
      const { kind, surah, ayah, word } = issue;
      return { type: 'flag', t, kind, surah, ayah, word };
    }
    default:
      return null;
  }
}

function fromEngine(event: Extract<SessionEvent, { type: 'debug' }>, t: number): RecitationMessage | null {
  switch (event.event) {
    case 'located': {
      const { surah, ayah, word } = event.data;
      return { type: 'located', t, surah, ayah, word };
    }
    case 'relocated': {
      const { from, to } = event.data;
      return { type: 'relocated', t, from, to };
    }
    case 'lost':
      return { type: 'lost', t };
    case 'idle':
      return { type: 'idle', t, reason: event.data.reason === 'lost' ? 'lost' : 'silent' };
    default:
      return null;
  }
}
