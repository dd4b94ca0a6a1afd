import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import type { HomeHero } from '@/core/home/hero';
import { signHangEnd } from '@/core/home/hero-fit';
import { SoundSign } from '@/src/ui/SoundSign';
import { Tap } from '@/src/ui/Tap';

/** How the hero's adhan sounds, and what opens its settings. */
export type SignProps = HomeHero['sign'] & { onPress: () => void };

type Size = { box: number; size: number };
type Props = Size & { sign: SignProps };

export const SIGN_SIZES = {
  tablet: { box: 38, size: 26, inset: 10 },
  phone: { box: 30, size: 21, inset: 10 },
  narrow: { box: 26, size: 18, inset: 7 },
} as const;

/** Hidden from screen readers, since the hero's button around it offers them the same. */
export const SignButton = ({
  sign,
  box,
  size,
  ink,
  style,
}: Props & { ink?: string; style?: StyleProp<ViewStyle> }) => (
  <Tap
    testID="home.hero.sign"
    role="none"
    aria-hidden
    tabIndex={-1}
    hitSlop={8}
    onPress={sign.onPress}
    style={[styles.button, { width: box, height: box }, style]}
    pressedStyle={styles.pressed}
  >
    <SoundSign sound={sign.sound} size={size} ink={ink} edge testID={`home.hero.sign.${sign.sound}`} />
  </Tap>
);

/** Between two columns, where it takes no width. */
export const SignRule = ({ sign, box, size }: Props) => (
  <View testID="home.hero.signRule" style={[styles.rule, { width: box, marginHorizontal: -box / 2 }]}>
    <View testID="home.hero.hairline" style={styles.hairline} />
    <SignButton sign={sign} box={box} size={size} />
    <View testID="home.hero.hairline" style={styles.hairline} />
  </View>
);

/** At the end of the last column, reaching out of it. */
export const SignHang = ({ sign, box, size, inset }: Props & { inset: number }) => (
  <SignButton sign={sign} box={box} size={size} style={[styles.hang, { end: signHangEnd(box, inset) }]} />
);

const styles = StyleSheet.create({
  button: { alignItems: 'center', justifyContent: 'center' },
  pressed: { opacity: 0.55 },
  rule: { alignItems: 'center', zIndex: 1 },
  hairline: {
    flex: 1,
    width: 1,
    minHeight: 5,
    backgroundColor: 'rgba(212, 180, 120, 0.62)',
    boxShadow: '0 0 2px rgba(0, 0, 0, 0.4)',
  },
  hang: { position: 'absolute', bottom: 1 },
});
