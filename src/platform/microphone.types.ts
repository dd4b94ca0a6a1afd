import type { MicrophonePort } from '@/core/listening/listener-runner';

export type MicrophoneAccess = 'granted' | 'denied' | 'undetermined';

export type Microphone = MicrophonePort & {
  /** The current permission. Never asks. */
  access(): Promise<MicrophoneAccess>;
};
