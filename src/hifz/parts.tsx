import type { ReactNode } from 'react';
import { Pressable, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Text } from '@/src/platform/text';
import { useSignsFit } from '@/src/quran/Names';
import { Gradient, type GradientSpec } from '@/src/ui/Gradient';
import { Icon, type IconName } from '@/src/ui/icons/Icon';
import { text } from '@/src/ui/text-styles';
import { color, font, radius } from '@/src/ui/theme';

// What the screens for memorising have in common.

/** Marks what is learned, fully or in part. */
export const HIFZ_GREEN = '#86d1a4';
export const HIFZ_GREEN_SOFT = 'rgba(134, 209, 164, 0.45)';
export const hifzRowFill = 'rgba(11, 36, 51, 0.6)';

/** The box of a row that can be pressed. */
export const hifzStrip = {
  paddingVertical: 12,
  paddingHorizontal: 14,
  borderWidth: 1,
  borderRadius: radius.strip,
  borderColor: color.glassEdge,
  backgroundColor: hifzRowFill,
} as const;

const HERO_GRADIENT: GradientSpec = {
  linear: 'bottom right',
  stops: [
    [0, '#2f6b57', 0.85],
    [0.55, '#123a46', 0.9],
    [1, '#0b2433', 0.92],
  ],
};

type HeroProps = { sign?: boolean; children: ReactNode };

/** The main card of a page. `sign` draws the word "hifz" large and faint in its corner. */
export const Hero = ({ sign = false, children }: HeroProps) => (
  <Gradient spec={HERO_GRADIENT} style={styles.hero}>
    {useSignsFit() && sign && (
      <View aria-hidden pointerEvents="none" style={styles.sign}>
        <Text style={styles.word}>حفظ</Text>
      </View>
    )}
    {children}
  </Gradient>
);

export const Divider = ({ children, style }: { children: string; style?: StyleProp<ViewStyle> }) => (
  <View style={[styles.divider, style]}>
    <Text role="heading" aria-level={2} aria-label={children} style={[text.label, styles.dividerText]}>
      {children}
    </Text>
    <View style={styles.rule} />
  </View>
);

type IconRowProps = {
  icon: IconName;
  name: string;
  term?: string;
  detail?: string;
  right?: ReactNode;
  last?: boolean;
};

/** A list row that can't be pressed. */
export const IconRow = ({ icon, name, term, detail, right, last = false }: IconRowProps) => (
  <View style={[styles.row, last && styles.last]}>
    <Badge icon={icon} />
    <View style={styles.words}>
      <Name name={name} term={term} />
      {detail && <Text style={text.detail}>{detail}</Text>}
    </View>
    {right}
  </View>
);

export const Badge = ({ icon, done = false }: { icon: IconName; done?: boolean }) => (
  <View aria-hidden style={[styles.badge, done && styles.badgeDone]}>
    <Icon name={done ? 'check' : icon} size={19} color={done ? color.night : color.gold} />
  </View>
);

export const Name = ({ name, term, dim = false }: { name: string; term?: string; dim?: boolean }) => (
  <Text style={[text.name, dim && { color: color.cream3 }]}>
    {name}
    {term && <Text style={text.label}>{`  ${term}`}</Text>}
  </Text>
);

export const PercentBar = ({ percent }: { percent: number }) => (
  <View style={styles.bar}>
    <View style={[styles.barFill, { width: `${percent}%` }]} />
  </View>
);

type RoundProps = {
  icon: IconName;
  label: string;
  onPress?: () => void;
  onPressIn?: () => void;
  onPressOut?: () => void;
  /** Set for a button that opens and closes something. */
  expanded?: boolean;
  testID?: string;
};

/** A round button that shows its icon alone. */
export const RoundIconButton = ({ icon, label, expanded, testID, ...press }: RoundProps) => (
  <Pressable
    role="button"
    aria-label={label}
    aria-expanded={expanded}
    testID={testID}
    {...press}
    style={({ pressed }) => [styles.round, pressed && { opacity: 0.7 }]}
  >
    <Icon name={icon} size={20} color={color.aqua} />
  </Pressable>
);

const styles = StyleSheet.create({
  hero: {
    overflow: 'hidden',
    padding: 20,
    gap: 6,
    borderWidth: 1,
    borderRadius: radius.card,
    borderColor: 'rgba(134, 209, 164, 0.4)',
  },
  sign: { position: 'absolute', top: 4, right: 16, opacity: 0.2 },
  word: { fontFamily: font.arabic, fontSize: 58, lineHeight: 104, color: color.cream },
  divider: { flexDirection: 'row', alignItems: 'center', gap: 12, marginTop: 26, marginBottom: 10 },
  dividerText: { flexShrink: 1 },
  rule: { flex: 1, minWidth: 20, height: 1, backgroundColor: color.glassEdge },
  row: {
    minHeight: 64,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    paddingVertical: 10,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderColor: color.glassEdge,
  },
  last: { borderBottomWidth: 0 },
  words: { flex: 1, gap: 2 },
  badge: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderRadius: 20,
    borderColor: color.glassEdge,
    backgroundColor: hifzRowFill,
  },
  badgeDone: { borderColor: HIFZ_GREEN, backgroundColor: HIFZ_GREEN },
  bar: { height: 4, borderRadius: 2, overflow: 'hidden', backgroundColor: color.glassEdge },
  barFill: { height: 4, borderRadius: 2, backgroundColor: HIFZ_GREEN },
  round: {
    width: 52,
    height: 52,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderRadius: 26,
    borderColor: color.glassEdge,
    backgroundColor: 'rgba(6, 22, 35, 0.4)',
  },
});
