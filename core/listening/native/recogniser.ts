import { log } from '@/core/document/log';
import type { ZipformerSession } from '@/recognition/session/session';
import type { LoadedRecogniser } from '../listener';
import type { MicrophonePort } from '../listener-runner';
import { SAMPLE_RATE } from '../resampler';
import { attachNative } from './attachment';
import type { NativeListener } from './listener';

const CHUNK = 7680;
const TAIL_SECONDS = 2;
const SILENCE = new Float32Array(CHUNK);

/** Connects a session to the phone's native listener and its microphone. */
export function nativeRecogniser(
  native: NativeListener,
  session: ZipformerSession,
): Pick<LoadedRecogniser, 'session' | 'openMicrophone' | 'modelMs'> {
  let seq = 0;
  let ended = true;
  let failure: Error | null = null;
  const spent = { ms: 0, chunks: 0 };
  const restart = () => {
    if (seq > 0) native.resetAfter(seq);
  };
  const attachment = attachNative(session, { take: native.take, restart }, (missing) =>
    log('listener-native-underrun', { missing }),
  );
  const next = () => {
    const chunk = native.nextChunk();
    if (!chunk) return false;
    seq = chunk.seq;
    spent.ms += chunk.ms;
    spent.chunks += 1;
    attachment.expect(chunk.runs);
    return true;
  };

  const openMicrophone: MicrophonePort['open'] = async (hear) => {
    if (ended) {
      native.reset();
      native.keepPcm(true);
      seq = 0;
      Object.assign(spent, { ms: 0, chunks: 0 });
    }
    ended = false;
    failure = null;
    // The session only needs the model's output; the sound itself is for a recording.
    const drain = () => {
      while (next()) hear(native.takePcm(CHUNK) ?? SILENCE, SAMPLE_RATE);
    };
    const subscriptions = [
      native.onReady(drain),
      native.onError((message) => {
        failure = new Error(message);
        hear(SILENCE, SAMPLE_RATE);
      }),
    ];
    const close = () => {
      for (const subscription of subscriptions) subscription.remove();
      native.stopMic();
    };
    try {
      await native.startMic();
    } catch (error) {
      close();
      throw error;
    }
    drain();
    return close;
  };

  const feed = session.feed.bind(session);
  const stop = session.stop.bind(session);
  session.feed = async (samples) => {
    if (failure) throw failure;
    return feed(samples);
  };
  session.stop = async () => {
    ended = true;
    while (next()) await feed(SILENCE);
    attachment.expect(await native.finish(TAIL_SECONDS));
    return stop();
  };
  return { session, openMicrophone, modelMs: () => spent.ms / Math.max(1, spent.chunks) };
}
