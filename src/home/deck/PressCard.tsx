import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Tap } from '@/src/ui/Tap';

type Props = {
  label: string;
  onPress: () => void;
  style?: StyleProp<ViewStyle>;
  /** Smaller buttons, placed over the card. */
  actions?: ReactNode;
  children: ReactNode;
};

/** A card that is one button with smaller buttons on it. They lie over it, since buttons can't be nested. */
export const PressCard = ({ label, onPress, style, actions, children }: Props) => (
  <View style={[styles.card, style]}>
    <Tap
      aria-label={label}
      onPress={onPress}
      style={[StyleSheet.absoluteFill, FOCUS_RING, { borderRadius: StyleSheet.flatten(style)?.borderRadius }]}
      pressedStyle={styles.pressed}
    />
    <View aria-hidden pointerEvents="none" style={styles.words}>
      {children}
    </View>
    {actions}
  </View>
);

/** Draws the ring inside, since the card cuts off what lies outside. */
const FOCUS_RING = { outlineOffset: -3 };

const styles = StyleSheet.create({
  card: { overflow: 'hidden' },
  words: { flexGrow: 1 },
  pressed: { backgroundColor: 'rgba(255, 255, 255, 0.07)' },
});
