import type { PropsWithChildren } from 'react';
import { StyleSheet, View } from 'react-native';
import type { CompanionLine } from '@/core/companion/lines';
import { Text } from '@/src/platform/text';
import { LiveText } from '@/src/ui/LiveRegion';
import { Tap } from '@/src/ui/Tap';
import { text } from '@/src/ui/text-styles';
import { color, font, radius } from '@/src/ui/theme';

// What the companion's cards and sheets are made of.

export type Tone = 'aqua' | 'gold' | 'plain';

export const INK = { aqua: color.aqua, gold: color.gold, plain: color.cream };

type CardProps = PropsWithChildren<{ tone: Tone; heading?: string; refused?: string; testID: string }>;

/** A tinted panel under its small heading. */
export const Card = ({ tone, heading, refused = '', testID, children }: CardProps) => (
  <View testID={testID}>
    {heading && (
      <Text role="heading" aria-level={3} aria-label={heading} style={[text.label, styles.heading]}>
        {heading}
      </Text>
    )}
    <View style={[styles.card, styles[tone]]}>
      {children}
      <Refused text={refused} />
    </View>
  </View>
);

/** Says why a change wasn't saved. */
export const Refused = ({ text: words }: { text: string }) =>
  words && (
    <LiveText alert testID="companion.refused" style={[text.help, styles.refused]}>
      {words}
    </LiveText>
  );

type Action = { label: string; onPress: () => void; go?: boolean; testID?: string };

export const Actions = ({ actions }: { actions: readonly Action[] }) => (
  <View style={styles.actions}>
    {actions.map(({ label, onPress, go, testID }) => (
      <Tap
        key={label}
        aria-label={label}
        onPress={onPress}
        testID={testID}
        style={[actionButton, go && styles.go]}
        pressedStyle={styles.pressed}
      >
        <Text style={[text.chip, styles.centred, go && { color: color.aqua }]}>{label}</Text>
      </Tap>
    ))}
  </View>
);

/** A quote with its source. A press shows the next one, if there is `onPress`. */
export function Quote({ line, onPress }: { line: CompanionLine; onPress?: () => void }) {
  const label = `${line.text} ${line.reference}`;
  const words = (
    <>
      <Text style={[text.body, styles.quoted]}>{line.text}</Text>
      <Text style={text.fine}>{line.reference}</Text>
    </>
  );
  return onPress ? (
    <Tap aria-label={label} onPress={onPress} style={styles.quote} pressedStyle={styles.pressed}>
      {words}
    </Tap>
  ) : (
    <View accessible role="group" aria-label={label} style={styles.quote}>
      {words}
    </View>
  );
}

/** Arabic on a card; it needs more room above and below than Latin letters. */
export const Arabic = ({ children, large }: { children: string; large?: boolean }) => (
  <Text style={[styles.arabic, large && styles.largeArabic]}>{children}</Text>
);

export const { actionButton } = StyleSheet.create({
  actionButton: {
    flexGrow: 1,
    flexShrink: 1,
    minHeight: 44,
    paddingVertical: 8,
    paddingHorizontal: 12,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderRadius: 22,
    borderColor: color.glassEdge,
  },
});

const styles = StyleSheet.create({
  heading: { marginBottom: 12, color: color.goldLine },
  card: { padding: 18, gap: 10, borderWidth: 1, borderRadius: radius.strip },
  aqua: { borderColor: 'rgba(111, 224, 239, 0.32)', backgroundColor: 'rgba(10, 44, 58, 0.66)' },
  gold: { borderColor: 'rgba(245, 194, 124, 0.42)', backgroundColor: 'rgba(58, 40, 18, 0.62)' },
  plain: { borderColor: color.glassEdge, backgroundColor: 'rgba(3, 14, 21, 0.6)' },
  refused: { color: color.error },

  actions: { flexDirection: 'row', flexWrap: 'wrap', gap: 10, marginTop: 6 },
  go: { borderColor: color.aqua },
  centred: { textAlign: 'center' },
  pressed: { opacity: 0.7 },

  quote: { gap: 3 },
  quoted: { color: color.cream },

  arabic: {
    fontFamily: font.arabic,
    fontSize: 25,
    lineHeight: 48,
    marginBottom: 4,
    textAlign: 'right',
    writingDirection: 'rtl',
    color: color.cream,
  },
  largeArabic: { fontSize: 34, lineHeight: 62, textAlign: 'center', color: color.gold },
});
