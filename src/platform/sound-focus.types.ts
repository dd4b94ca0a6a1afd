import type { AudioFocusPort } from '@/core/player/focus-keeper';

export type SoundFocus = AudioFocusPort & {
  addListener(event: 'focusChange', notify: (news: { change: unknown }) => void): { remove(): void };
};
