import type { Microphone } from './microphone.types';

/** Switches off the filters for phone calls, which would distort a recitation. */
const PLAIN: MediaTrackConstraints = {
  channelCount: 1,
  echoCancellation: false,
  noiseSuppression: false,
  autoGainControl: false,
};

const TAP = `registerProcessor('tap', class extends AudioWorkletProcessor {
  process([[samples]]) { if (samples) this.port.postMessage(samples.slice()); return true; }
})`;

const listen = async () => navigator.mediaDevices.getUserMedia({ audio: PLAIN });
const end = (sound: MediaStream) => sound.getTracks().forEach((track) => void track.stop());

const access = async () => {
  const { state } = await navigator.permissions.query({ name: 'microphone' as PermissionName });
  return state === 'prompt' ? 'undetermined' : state;
};

export const microphone = {
  access,
  ask: async () => {
    if ((await access().catch(() => null)) === 'granted') return true;
    return listen().then(
      (sound) => {
        end(sound);
        return true;
      },
      () => false,
    );
  },
  open: async (hear) => {
    const context = new AudioContext({ sampleRate: 16_000 });
    let sound: MediaStream | undefined;
    const close = () => {
      if (sound) end(sound);
      if (context.state !== 'closed') void context.close();
    };
    try {
      const code = URL.createObjectURL(new Blob([TAP], { type: 'text/javascript' }));
      await context.audioWorklet.addModule(code);
      URL.revokeObjectURL(code);
      const tap = new AudioWorkletNode(context, 'tap', { numberOfOutputs: 0 });
      tap.port.onmessage = ({ data }) => hear(data, context.sampleRate);
      // Opened last, since sound is lost until everything is connected.
      sound = await listen();
      context.createMediaStreamSource(sound).connect(tap);
      // Otherwise an unplugged microphone would continue as silence.
      sound.getAudioTracks()[0].onended = close;
      return close;
    } catch (error) {
      close();
      throw error;
    }
  },
} satisfies Microphone;
