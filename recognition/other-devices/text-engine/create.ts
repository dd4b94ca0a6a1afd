import type { SessionEvent } from '../../session/events';
import { JointMatcher } from './joint-matcher';
import { roundTo } from './measures';
import { refKey } from './ref-key';
import { DEFAULT_STREAMING_CONFIG, normalizeStreamingConfig, type StreamingConfig } from './streaming-config';
import { TextCTCDecoder } from './text-decoder';
import { RecitationTracker, type TranscribeResult } from './tracker';
import { adaptQuranTextData, type CtcTokenTable, validateCtcTokenRoundTrip } from './verse-adapter';
import { QuranDB, type RawVerse } from './verse-database';

/** A model that spells words: log-probabilities, frame by frame, for a stretch of sound. */
export type SessionRunner = {
  run(samples: Float32Array): Promise<{
    readonly logprobs: Float32Array;
    readonly timeSteps: number;
    readonly vocabSize: number;
  }>;
};

export type TextAssets = {
  readonly vocab: Readonly<Record<string, string>>;
  readonly quranCtcTokens: CtcTokenTable;
  readonly quran: readonly RawVerse[];
  readonly blankId?: number;
};

export type TextSessionOptions = {
  readonly config?: Partial<StreamingConfig>;
  readonly onDiagnostic?: (kind: string, payload: unknown) => void;
  readonly onOutput?: (event: SessionEvent) => void;
};

export type FastConformerSession = ReturnType<typeof createSoruneSession>;

const BLANK = 1024;
/** The least score at which a transcription's own match is trusted. */
const CHAMPION = 0.8;
const REQUIRED = { vocab: 'vocab', quranCtcTokens: 'ctcTokens', quran: 'quran' } as const;

/** The names of what is missing. */
export const missingFastConformerAssets = (assets: unknown): string[] =>
  Object.entries(REQUIRED)
    .filter(([asset]) => ((assets ?? {}) as Record<string, unknown>)[asset] == null)
    .map(([, name]) => name);

export function checkTextAssets(assets: unknown): asserts assets is TextAssets {
  const missing = missingFastConformerAssets(assets);
  if (missing.length) throw new Error(`fastconformer engine requires assets: ${missing.join(', ')} ...`);
}

/** The second engine: it transcribes the last seconds as text and looks the text up. */
export function createSoruneSession(
  runner: SessionRunner,
  assets: unknown,
  options: TextSessionOptions = {},
) {
  checkTextAssets(assets);
  const { onDiagnostic, onOutput } = options;
  const decoder = new TextCTCDecoder(assets.vocab, assets.blankId ?? BLANK);
  const records = adaptQuranTextData(assets.quran, assets.quranCtcTokens, decoder);
  const errors = validateCtcTokenRoundTrip(records, decoder);
  if (errors.length) onDiagnostic?.('ctc_token_roundtrip', { errors: errors.slice(0, 8) });
  const db = new QuranDB(records, undefined, assets.quranCtcTokens);
  const matcher = new JointMatcher(db);
  let config = normalizeStreamingConfig(options.config ?? DEFAULT_STREAMING_CONFIG);

  async function transcribeRaw(samples: Float32Array): Promise<TranscribeResult> {
    const output = await runner.run(samples);
    const decoded = decoder.decode(output.logprobs, output.timeSteps, output.vocabSize);
    const best = matcher.bestJoint03Match(decoded.text);
    onDiagnostic?.('transcribe', {
      audioSec: roundTo(samples.length / 16_000, 2),
      text: decoded.text,
      tokenCount: decoded.tokenIds.length,
      champion: best && { ref: refKey(best), score: best.score },
    });
    const championMatch = best && best.score >= CHAMPION ? best : undefined;
    return { ...decoded, acoustic: { ...output, blankId: decoder.blankId }, championMatch };
  }
  const newTracker = () =>
    new RecitationTracker(db, transcribeRaw, {
      config,
      onDiagnostic: (diagnostic) => onDiagnostic?.('tracker', { ...diagnostic }),
    });
  let tracker = newTracker();

  return {
    db,
    decoder,
    transcribeRaw,
    async transcribe(samples: Float32Array) {
      const { text: transcript, championMatch } = await transcribeRaw(samples);
      const { surah = 0, ayah = 0, ayah_end = null, score = 0 } = championMatch ?? {};
      return { surah, ayah, ayah_end, score, transcript };
    },
    async feed(samples: Float32Array) {
      const events = await tracker.feed(samples);
      for (const event of events) onOutput?.(event);
      return events;
    },
    reset() {
      tracker = newTracker();
    },
    setConfig(given: Partial<StreamingConfig>) {
      config = normalizeStreamingConfig(given);
      tracker.setConfig(config);
      onDiagnostic?.('config', config);
    },
    getConfig: () => config,
  };
}
