import { useIsFocused } from 'expo-router';
import { type PropsWithChildren, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { inertProps } from '@/src/platform/inert';
import { useKeyboardRoom } from '@/src/platform/keyboard-room';
import { useScreenAnnouncement } from '@/src/platform/screen-announcement';
import { useSecondTapGuard } from '@/src/ui/use-second-tap-guard';
import { ScreenBoundary } from './ScreenBoundary';

type Props = PropsWithChildren<{
  /** Null for the tabs, which have screens with titles of their own. */
  title: string | null;
}>;

/**
 * Wraps each screen. While it isn't in front it takes no keys or touches. When it comes to the front, a screen reader
 * says its title.
 */
export function ScreenFrame({ title, children }: Props) {
  const place = useRef<View>(null);
  const here = useIsFocused();
  useScreenAnnouncement(place, here, title);
  const guard = useSecondTapGuard([here], title === null); // the tabs open without a tap
  const keyboard = useKeyboardRoom();
  const paddingBottom = here && title !== null ? keyboard : 0;
  return (
    <View ref={place} style={[styles.screen, { paddingBottom }]} {...inertProps(!here)} {...guard}>
      <ScreenBoundary>{children}</ScreenBoundary>
    </View>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1 } });
