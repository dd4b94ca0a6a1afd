import type { FocusDoor } from '@/core/player/focus-keeper';

export type SoundFocus = FocusDoor & {
  addListener(event: 'focusChange', tell: (news: { change: unknown }) => void): { remove(): void };
};
