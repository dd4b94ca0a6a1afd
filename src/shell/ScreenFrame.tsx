import { useIsFocused } from 'expo-router';
import { type PropsWithChildren, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { useArrival } from '@/src/platform/arrival';
import { inert } from '@/src/platform/inert';
import { ScreenBoundary } from './ScreenBoundary';

type Props = PropsWithChildren<{
  /** Null for a place that has screens of its own. */
  title: string | null;
}>;

/** Holds a screen. What isn't in front takes neither key nor touch, and what comes there is told. */
export function ScreenFrame({ title, children }: Props) {
  const place = useRef<View>(null);
  const here = useIsFocused();
  useArrival(place, here, title);
  return (
    <View ref={place} style={styles.screen} {...inert(!here)}>
      <ScreenBoundary>{children}</ScreenBoundary>
    </View>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1 } });
