import type { Device } from './device';
import { Native } from './native';
import type { Permissions } from './permissions';

const RATE = 16_000;
const PIECE_MS = 100;

/**
 * The microphone (`AudioStream.kt` of expo-audio). While it is on, the app gets all that is heard, silence too, in pieces
 * of 100 ms.
 */
export function makeMicrophone({ clock }: Device, permissions: Permissions) {
  let said = { since: 0, sound: new Float32Array() };
  /** What is heard in the time up to now. */
  const piece = () => {
    const heard = new Float32Array((RATE * PIECE_MS) / 1000);
    const end = Math.round(((clock.now() - said.since) * RATE) / 1000);
    const from = Math.max(0, end - heard.length);
    heard.set(said.sound.subarray(from, end), heard.length - (end - from));
    return heard;
  };
  const open = new Set<AudioStream>();

  class AudioStream extends Native {
    private cancel = () => {};
    async start() {
      if (!permissions.has('microphone')) throw new Error('RECORD_AUDIO permission has not been granted');
      if (open.has(this)) return;
      open.add(this);
      this.cancel = clock.every(PIECE_MS, () =>
        this.emit('audioStreamBuffer', { data: piece().buffer, sampleRate: RATE, channels: 1 }),
      );
    }
    stop() {
      open.delete(this);
      this.cancel();
    }
    release() {
      this.stop();
    }
  }
  const expo = () => ({
    ExpoAudio: {
      AudioStream,
      getRecordingPermissionsAsync: () => permissions.read('microphone'),
      requestRecordingPermissionsAsync: () => permissions.ask('microphone'),
    },
  });
  const end = () => {
    for (const stream of open) stream.stop();
  };
  /** Says something into the phone, from now on. */
  const say = (sound: Float32Array<ArrayBuffer>) => {
    said = { since: clock.now(), sound };
  };
  return { expo, end, controls: { say, microphonesOn: () => open.size } };
}
