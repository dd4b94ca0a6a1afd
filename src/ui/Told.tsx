import { useSyncExternalStore } from 'react';
import { type TextProps, View, type ViewProps } from 'react-native';
import { Text } from '@/src/platform/text';

type Telling = {
  /** For errors. */
  alert?: boolean;
};

/** A live region with text: screen readers read it when it appears or changes. */
export const Told = ({ alert, ...words }: TextProps & Telling) => <Text {...useTelling(alert)} {...words} />;

/** A live region with any content. */
export const ToldBox = ({ alert, ...box }: ViewProps & Telling) => <View {...useTelling(alert)} {...box} />;

let hushed = false;
const listeners = new Set<() => void>();

/** Mutes all live regions while the microphone listens, since it would hear the screen reader. */
export function hush(on: boolean) {
  if (on === hushed) return;
  hushed = on;
  for (const notify of listeners) notify();
}

function subscribe(notify: () => void) {
  listeners.add(notify);
  return () => listeners.delete(notify);
}

/** Sets both, because Android ignores the role, and React Native's `Text` doesn't know `aria-live`. */
function useTelling(alert = false) {
  const isHushed = useSyncExternalStore(subscribe, () => hushed);
  return {
    role: alert ? 'alert' : 'status',
    accessibilityLiveRegion: isHushed ? 'none' : 'polite',
  } as const;
}
