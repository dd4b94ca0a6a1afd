import type { MicrophonePort } from '@/core/listening/ear';

export type MicrophoneAccess = 'granted' | 'denied' | 'undetermined';

export type Microphone = MicrophonePort & {
  /** How the user has decided so far; never asks them. */
  access(): Promise<MicrophoneAccess>;
};
