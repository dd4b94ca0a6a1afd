import { useSyncExternalStore } from 'react';
import { type TextProps, View, type ViewProps } from 'react-native';
import { Text } from '@/src/platform/text';

type Telling = {
  /** Something failed. */
  alert?: boolean;
};

/** Words that a screen reader tells when they come or change. */
export const Told = ({ alert, ...words }: TextProps & Telling) => <Text {...useTelling(alert)} {...words} />;

/** The same for several things at once. */
export const ToldBox = ({ alert, ...box }: ViewProps & Telling) => <View {...useTelling(alert)} {...box} />;

let hushed = false;
const listeners = new Set<() => void>();

/** While the microphone listens nothing is told: it would hear the phone in the reciter's place. */
export function hush(on: boolean) {
  if (on === hushed) return;
  hushed = on;
  for (const notify of listeners) notify();
}

function subscribe(notify: () => void) {
  listeners.add(notify);
  return () => listeners.delete(notify);
}

/** Android tells nothing by the role alone, and React Native's texts don't know `aria-live`. */
function useTelling(alert = false) {
  const isHushed = useSyncExternalStore(subscribe, () => hushed);
  return {
    role: alert ? 'alert' : 'status',
    accessibilityLiveRegion: isHushed ? 'none' : 'polite',
  } as const;
}
