import type { MicrophonePort } from '@/core/listening/ear';

export type MicrophoneAccess = 'granted' | 'denied' | 'undetermined';

export type Microphone = MicrophonePort & {
  /** The current permission. Never asks. */
  access(): Promise<MicrophoneAccess>;
};
