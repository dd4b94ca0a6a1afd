import {
  ADHAN_AUDIO,
  ADHAN_RECORDINGS,
  cueAt,
  DUA_RECORDING,
  recordingKind,
  type Span,
} from '@/core/adhan/recordings';
import { adhanRecordingMs } from '@/core/adhan/sound';
import { log } from '@/core/document/log';
import type { DuaMode } from '@/core/document/terms';
import type { FardPrayer } from '@/core/prayer/terms';
import type { OpenSound, SoundStatus } from '@/src/platform/sound.types';

/** What is playing, and its position. Null while the dua is shown without a recording. */
export type AdhanProgress =
  { phase: 'adhan'; positionMs: number } | { phase: 'dua'; positionMs: number | null };

export type AdhanCall = {
  prayer: FardPrayer;
  /** When its notice began to sound; without one the adhan is heard from its start. */
  firedAt: number | null;
};

type Options = {
  dua: DuaMode;
  duaSource: number | string;
  openSound: OpenSound;
  /** Called whenever another line begins. */
  notify: (moment: AdhanProgress) => void;
  /** Called once all was played, and there was time to say the dua. */
  done: () => void;
};

/** For how long the dua is left to be read: when it isn't wanted, when it was recited, and when it wasn't. */
const STAY_MS = { off: 1500, recited: 15_000, show: 45_000 };
/** So close to its ends a recording is heard from the start. */
const EDGE_MS = 2000;

/** The position at which to join the adhan that its notice has begun. */
export function adhanPosition({ prayer, firedAt }: AdhanCall, lengthMs = adhanRecordingMs(prayer)): number {
  const soundedMs = firedAt === null ? 0 : Date.now() - firedAt;
  return soundedMs > EDGE_MS && soundedMs < lengthMs - EDGE_MS ? soundedMs : 0;
}

/** Goes on with the adhan that its notice has begun, and then with the dua. Returns a function that stops it. */
export function playAdhan(call: AdhanCall, { dua, duaSource, openSound, notify, done }: Options): () => void {
  const kind = recordingKind(call.prayer);
  let end: () => void;

  const finishAfter = (ms: number) => {
    const timer = setTimeout(done, ms);
    end = () => clearTimeout(timer);
  };
  const beginDua = () => {
    end();
    notify({ phase: 'dua', positionMs: null });
    if (dua !== 'play') return finishAfter(STAY_MS[dua]);
    try {
      end = play(openSound, duaSource, recitation);
    } catch (error) {
      log('dua-sound-failed', error);
      finishAfter(STAY_MS.show);
    }
  };
  const endDua = () => {
    end();
    notify({ phase: 'dua', positionMs: null });
    finishAfter(STAY_MS.recited);
  };
  const recitation = follow(
    DUA_RECORDING.lines,
    (positionMs) => notify({ phase: 'dua', positionMs }),
    endDua,
  );
  const adhan = follow(
    ADHAN_RECORDINGS[kind].cues,
    (positionMs) => notify({ phase: 'adhan', positionMs }),
    beginDua,
  );

  try {
    end = play(openSound, ADHAN_AUDIO[kind].uri, adhan, (lengthMs) => adhanPosition(call, lengthMs));
  } catch (error) {
    log('adhan-sound-failed', error);
    end = followClock(call, adhan);
  }
  return () => end();
}

type Follow = (status: Pick<SoundStatus, 'positionMs' | 'finished'>) => void;

/** Calls `notify` when another line begins, and `onEnd` at the end. */
function follow(lines: readonly Span[], notify: (positionMs: number) => void, onEnd: () => void): Follow {
  let line: number | null = null;
  return ({ positionMs, finished }) => {
    if (finished) return onEnd();
    const now = cueAt(lines, positionMs);
    if (now !== line) notify(positionMs);
    line = now;
  };
}

/** Plays a sound from the position that `from` returns. Returns a function that stops it. */
function play(
  openSound: OpenSound,
  source: number | string,
  follow: Follow,
  from: (lengthMs: number) => number = () => 0,
): () => void {
  let state: 'loading' | 'ready' | 'heard' | 'over' = 'loading';
  const begin = async (lengthMs: number) => {
    state = 'ready';
    const positionMs = from(lengthMs);
    if (positionMs) await sound.seek(positionMs).catch(() => {});
    if (state !== 'ready') return;
    state = 'heard';
    sound.play();
  };
  const sound = openSound(source, (status) => {
    if (state === 'loading' && status.loaded) void begin(status.durationMs);
    else if (state === 'heard') follow(status);
  });
  return () => {
    state = 'over';
    for (const step of [sound.pause, sound.release]) {
      try {
        step();
      } catch {} // it is gone already
    }
  };
}

/** Lets the words go on by the clock if the phone can't open the recording. */
function followClock(call: AdhanCall, follow: Follow): () => void {
  const startedAt = Date.now() - adhanPosition(call);
  const lengthMs = adhanRecordingMs(call.prayer);
  const timer = setInterval(() => {
    const positionMs = Date.now() - startedAt;
    follow({ positionMs, finished: positionMs >= lengthMs });
  }, 100);
  return () => clearInterval(timer);
}
