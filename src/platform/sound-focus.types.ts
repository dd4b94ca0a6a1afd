import type { FocusDoor } from '@/core/player/focus-keeper';

export type SoundFocus = FocusDoor & {
  addListener(event: 'focusChange', notify: (news: { change: unknown }) => void): { remove(): void };
};
