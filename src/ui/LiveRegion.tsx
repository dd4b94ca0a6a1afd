import { useSyncExternalStore } from 'react';
import { type TextProps, View, type ViewProps } from 'react-native';
import { Subscribers } from '@/core/subscribers';
import { Text } from '@/src/platform/text';

type LiveRegionProps = {
  /** For errors. */
  alert?: boolean;
};

/** A live region with text: screen readers read it when it appears or changes. */
export const LiveText = ({ alert, ...words }: TextProps & LiveRegionProps) => (
  <Text {...useLiveRegionProps(alert)} {...words} />
);

/** A live region with any content. Not `collapsable`, or Android would put the content beside it. */
export const LiveRegion = ({ alert, ...box }: ViewProps & LiveRegionProps) => (
  <View collapsable={false} {...useLiveRegionProps(alert)} {...box} />
);

let muted = false;
const subscribers = new Subscribers();

/** Mutes all live regions while the microphone listens, since it would hear the screen reader. */
export function muteLiveRegions(on: boolean) {
  if (on === muted) return;
  muted = on;
  subscribers.notify();
}

/** Sets both, because Android ignores the role, and React Native's `Text` doesn't know `aria-live`. */
function useLiveRegionProps(alert = false) {
  const isMuted = useSyncExternalStore(subscribers.add, () => muted);
  return {
    role: alert ? 'alert' : 'status',
    accessibilityLiveRegion: isMuted ? 'none' : 'polite',
  } as const;
}
