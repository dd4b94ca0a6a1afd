// For other programs. The app imports `session/create` directly, so that it bundles only what that needs.

import {
  checkTextAssets,
  createSoruneSession,
  type FastConformerSession,
  type SessionRunner,
  type TextAssets,
  type TextSessionOptions,
} from './other-devices/text-engine/create';
import { createZipformerSession, type ZipformerSessionOptions } from './session/create';
import type { SessionEvent } from './session/events';
import type { ZipformerSession } from './session/session';

export * from './config';
export * from './correcting/controller';
export * from './correcting/issues';
export * from './correcting/word-issues';
export * from './engine/engine';
export * from './following/tracker';
export * from './judging/pausal';
export * from './judging/pronunciation';
export * from './judging/slips';
export * from './judging/verdicts';
export * from './judging/vowels';
export * from './other-devices/text-engine/constants';
export * from './other-devices/text-engine/create';
export * from './other-devices/text-engine/streaming-config';
export * from './other-devices/text-engine/text-decoder';
export * from './other-devices/text-engine/tracker';
export * from './other-devices/text-engine/verse-adapter';
export * from './other-devices/text-engine/verse-database';
export * from './quran/align';
export * from './quran/corpus';
export * from './quran/costs';
export * from './quran/distance';
export * from './quran/preambles';
export * from './quran/search';
export * from './quran/whole-ayah';
export { AYAH_HEARD_FRACTION } from './session/corrections';
export * from './session/create';
export * from './session/session';
export * from './session/structural';
export * from './session/tallies';
export * from './session/verse-texts';
export * from './sound/decoder';
export * from './sound/encoder-frames';
export * from './sound/filterbank';
export * from './sound/model-io';
export * from './sound/posteriors';
export * from './sound/runner';
export * from './sound/spelling';
export * from './sound/tokens';
export * from './structure/ayah-order';
export * from './structure/rounding';
export * from './structure/rules';
export * from './structure/segments';
export * from './structure/similar-verse';

/** "zipformer" hears sounds, and is what the app uses; "fastconformer" transcribes words. */
type EngineName = 'zipformer' | 'fastconformer';
export const DEFAULT_ENGINE: EngineName = 'zipformer';

export type EngineSession = {
  readonly engine: EngineName;
  feed(samples: Float32Array): Promise<SessionEvent[]>;
  stop(): Promise<SessionEvent[]>;
  flush(): Promise<SessionEvent[]>;
  reset(): void;
  readonly zipformer: ZipformerSession | null;
  readonly fastconformer: FastConformerSession | null;
};

type TextEngine = TextSessionOptions & {
  readonly engine: 'fastconformer';
  readonly runner?: SessionRunner;
  readonly assets?: TextAssets;
};

/** A session of either engine. */
export async function createRecognitionSession(
  options: (ZipformerSessionOptions & { readonly engine?: 'zipformer' }) | TextEngine,
): Promise<EngineSession> {
  if (options.engine !== 'fastconformer') {
    const { engine: _, ...own } = options;
    const session = await createZipformerSession(own);
    return {
      engine: 'zipformer',
      feed: (samples) => session.feed(samples),
      stop: () => session.stop(),
      flush: () => session.flush(),
      reset: () => void session.reset(),
      zipformer: session,
      fastconformer: null,
    };
  }
  const { runner, assets, engine, ...own } = options;
  checkTextAssets(assets);
  if (!runner) throw new Error('fastconformer engine requires a SessionRunner');
  const session = createSoruneSession(runner, assets, own);
  // Silence, a little longer than what ends an utterance.
  const stop = () =>
    session.feed(new Float32Array(Math.round((session.getConfig().finalSilenceSec + 0.2) * 16_000)));
  return {
    engine,
    feed: session.feed,
    stop,
    flush: stop,
    reset: session.reset,
    zipformer: null,
    fastconformer: session,
  };
}
