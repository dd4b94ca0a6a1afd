import { type ReactNode, type RefObject, useEffect, useRef } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import Animated, { FadeIn } from 'react-native-reanimated';
import type { AdhanLine, AdhanWordsView, DuaView } from '@/core/adhan/words';
import { FitText } from '@/src/platform/fit-text';
import { useFontScale } from '@/src/platform/font-scale';
import { Text } from '@/src/platform/text';
import { BalancedText } from '@/src/ui/BalancedText';
import { useReducedMotion } from '@/src/ui/display';
import { Glass } from '@/src/ui/Glass';
import { useLayout } from '@/src/ui/layout';
import { page } from '@/src/ui/page';
import { text } from '@/src/ui/text-styles';
import { color, font, tabular } from '@/src/ui/theme';

// What the adhan's screen shows: the phrase that is being called, and then the dua.

/** Shows only the prayer's name, for users who don't want the adhan's words. */
export const NameCard = ({ name }: { name: string }) => (
  <Card>
    <Text style={[text.heading, styles.centred]}>{name}</Text>
  </Card>
);

/** Leaves room for a response, so that the phrase doesn't move when one appears under it. */
const PHRASE_ROOM = 460;

/** The phrase that is being called, and what is said after it. */
export function PhraseCard(view: AdhanWordsView) {
  const { phrase, arabic, translit, meaning, repeat, index, count, response } = view;
  const { kind, compact } = useLayout();
  const room = PHRASE_ROOM * useFontScale();
  const fadeIn = useReducedMotion() ? undefined : FadeIn.duration(700);
  return (
    <Card room={compact ? undefined : room}>
      <View style={compact && styles.beside}>
        <View style={compact && styles.half}>
          <Animated.View key={phrase} entering={fadeIn}>
            <FitText least={0.4} scaleCap={1.3} style={[styles.arabic, styles[kind]]}>
              {arabic}
            </FitText>
            {translit !== '' && <BalancedText style={styles.translit}>{translit}</BalancedText>}
            {meaning !== '' && <BalancedText style={styles.called}>{meaning}</BalancedText>}
          </Animated.View>
          <Text style={[text.help, tabular, styles.repeat]}>{repeat}</Text>
          <View aria-hidden style={styles.dots}>
            {Array.from({ length: count }, (_, dot) => (
              <View
                // biome-ignore lint/suspicious/noArrayIndexKey: a dot is its place
                key={dot}
                style={[styles.dot, dot < index && styles.done, dot === index && styles.current]}
              />
            ))}
          </View>
        </View>
        {response && (
          <Animated.View
            key={phrase}
            entering={fadeIn}
            style={[styles.response, compact ? styles.half : styles.below]}
          >
            <Text style={[text.label, styles.label]}>{response.label}</Text>
            <AdhanWords {...response} />
          </Animated.View>
        )}
      </View>
    </Card>
  );
}

export function DuaCard({ salawatLabel, salawat, lines, active, source, credit }: DuaView) {
  const list = useRef<ScrollView>(null);
  const tops = useRef<number[]>([]);
  const reducedMotion = useReducedMotion();
  useEffect(() => {
    // Keeps the line that is recited in view, with the one before it.
    if (active >= 0)
      list.current?.scrollTo({ y: tops.current[Math.max(0, active - 1)], animated: !reducedMotion });
  }, [active, reducedMotion]);
  return (
    <Card list={list}>
      <Text style={[text.label, styles.label]}>{salawatLabel}</Text>
      {salawat.map((line) => (
        <AdhanWords key={line.arabic} {...line} translit="" />
      ))}
      <View style={styles.rule} />
      {lines.map((line, index) => (
        <View
          key={line.arabic}
          onLayout={({ nativeEvent }) => {
            tops.current[index] = nativeEvent.layout.y;
          }}
          style={[styles.dua, active >= 0 && index !== active && styles.dimmed]}
        >
          <AdhanWords {...line} />
        </View>
      ))}
      <BalancedText style={styles.source}>{credit ? `${source} · ${credit}` : source}</BalancedText>
    </Card>
  );
}

type CardProps = {
  /** The least height, if the screen has it. Shorter content stands at its top. */
  room?: number;
  list?: RefObject<ScrollView | null>;
  children: ReactNode;
};

/** As high as its content, which scrolls if there isn't enough room. */
const Card = ({ room, list, children }: CardProps) => (
  <View style={[page, styles.place, room ? { flexBasis: room } : styles.middle]}>
    <Glass style={styles.card}>
      <ScrollView
        ref={list}
        showsVerticalScrollIndicator={false}
        style={styles.list}
        contentContainerStyle={styles.body}
      >
        {children}
      </ScrollView>
    </Glass>
  </View>
);

const AdhanWords = ({ arabic, translit, meaning }: AdhanLine) => (
  <>
    <BalancedText style={styles.arabic}>{arabic}</BalancedText>
    {translit !== '' && <BalancedText style={styles.translit}>{translit}</BalancedText>}
    {meaning !== '' && <BalancedText style={styles.meaning}>{meaning}</BalancedText>}
  </>
);

const styles = StyleSheet.create({
  place: { flexShrink: 1, paddingHorizontal: 16 },
  middle: { flexGrow: 1, justifyContent: 'center' },
  card: { flexShrink: 1, overflow: 'hidden' },
  list: { flexGrow: 0, flexShrink: 1 },
  body: { paddingVertical: 22, paddingHorizontal: 18 },
  beside: { flexDirection: 'row', gap: 20 },
  half: { flex: 1 },
  centred: { textAlign: 'center' },
  arabic: {
    fontFamily: font.arabic,
    fontSize: 27,
    lineHeight: 52,
    textAlign: 'center',
    writingDirection: 'rtl',
    color: color.cream,
  },
  phone: { width: '100%', fontSize: 42, lineHeight: 78 },
  tablet: { width: '100%', fontSize: 60, lineHeight: 110 },
  translit: { ...text.body, marginTop: 4, color: color.cream3 },
  called: { ...text.cardTitle, marginTop: 4 },
  meaning: { ...text.body, marginTop: 4 },
  repeat: { minHeight: 20, marginVertical: 10, textAlign: 'center' },
  dots: { flexDirection: 'row', justifyContent: 'center', gap: 7 },
  dot: { width: 6, height: 6, borderRadius: 3, backgroundColor: color.glassEdge },
  done: { backgroundColor: color.goldLine },
  current: { width: 20, backgroundColor: color.gold },
  response: {
    padding: 14,
    borderWidth: 1,
    borderRadius: 18,
    borderColor: 'rgba(245, 194, 124, 0.4)',
  },
  below: { marginTop: 20 },
  label: { marginBottom: 6, textAlign: 'center', color: color.gold },
  rule: { width: 48, height: 1, alignSelf: 'center', marginTop: 20, backgroundColor: color.goldLine },
  dua: { paddingTop: 14 },
  dimmed: { opacity: 0.45 },
  source: { ...text.fine, marginTop: 20 },
});
