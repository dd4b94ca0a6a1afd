import { useEffect, useRef, useState } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { hasHalves, minutesLabel } from '@/core/text/date-forms';
import type { TextKey } from '@/core/text/en';
import {
  clockOf,
  stepHour,
  stepMinute,
  typedDigits,
  typedFace,
  typedTime,
  withHalf,
} from '@/core/text/time-field';
import { Text } from '@/src/platform/text';
import { TextInput } from '@/src/platform/text-input';
import { useI18n } from '@/src/ui/i18n';
import { Icon, type IconName } from '@/src/ui/icons/Icon';
import { useLayout } from '@/src/ui/layout';
import { color, font, tabular } from '@/src/ui/theme';
import { Segmented } from './Segmented';
import { StepButton } from './StepButton';

type Props = {
  /** A minute of the day. */
  value: number;
  onChange: (minutes: number) => void;
  label: string;
  /** Without plus and minus, where something else moves the time. */
  plain?: boolean;
  style?: StyleProp<ViewStyle>;
};

type Step = { label: TextKey; icon: IconName; from: (now: number, held: boolean) => number };
const STEPS = {
  hourUp: { label: 'masjidAdd.clock.hourUp', icon: 'plus', from: (now) => stepHour(now, 1) },
  hourDown: { label: 'masjidAdd.clock.hourDown', icon: 'minus', from: (now) => stepHour(now, -1) },
  minuteUp: {
    label: 'masjidAdd.clock.minuteUp',
    icon: 'plus',
    from: (now, held) => stepMinute(now, 1, held),
  },
  minuteDown: {
    label: 'masjidAdd.clock.minuteDown',
    icon: 'minus',
    from: (now, held) => stepMinute(now, -1, held),
  },
} satisfies Record<string, Step>;

/** Over and under the digits that they move; in a low window, at their sides. */
const UPRIGHT: (keyof typeof STEPS)[][] = [
  ['hourUp', 'minuteUp'],
  ['hourDown', 'minuteDown'],
];
const LOW: typeof UPRIGHT = [
  ['hourDown', 'hourUp'],
  ['minuteDown', 'minuteUp'],
];

/** A time of the day. It is typed into its digits, or moved by the plus and minus of its hour and its minutes. */
export function TimeField({ value, onChange, label, plain, style }: Props) {
  const i18n = useI18n();
  const { compact } = useLayout();
  const halves = hasHalves(i18n);
  /** What is being typed, and the time that it takes the place of. */
  const [typing, setTyping] = useState<{ digits: string; before: number } | null>(null);
  // A fast hold steps again before the owner has passed the new time back.
  const latest = useRef(value);
  useEffect(() => {
    latest.current = value;
  });
  const move = (next: number) => {
    latest.current = next;
    setTyping(typing && { digits: '', before: next });
    onChange(next);
  };
  const type = (text: string) => {
    const digits = typedDigits(text);
    if (digits && !typedFace(digits)) return;
    const before = typing?.before ?? value;
    setTyping({ digits, before });
    const next = digits ? typedTime(digits, before, halves) : before;
    if (next !== null && next !== value) onChange(next);
  };

  const digits = typing?.digits ?? '';
  const face = typedFace(digits) ?? clockOf(value, halves);
  const time = minutesLabel(i18n, value);
  const [first, second] = (compact ? LOW : UPRIGHT).map(
    (names) => !plain && <Steps names={names} low={compact} from={latest} onMove={move} />,
  );
  return (
    <View style={[styles.row, style]}>
      <View style={[styles.clock, compact && styles.low]}>
        {first}
        <View style={[styles.face, typing && styles.typing]}>
          <Text {...BIG} role="status" aria-label={time} aria-live="polite" style={styles.digits}>
            {face.hour}
          </Text>
          <Text {...BIG} aria-hidden style={styles.colon}>
            :
          </Text>
          <Text {...BIG} aria-hidden style={[styles.digits, styles.minute, !face.minute && styles.open]}>
            {face.minute || '00'}
          </Text>
          <TextInput
            aria-label={`${label}, ${time}`}
            inputMode="numeric"
            returnKeyType="done"
            caretHidden
            value={digits}
            onChangeText={type}
            onFocus={() => setTyping({ digits: '', before: value })}
            onBlur={() => setTyping(null)}
            style={styles.input}
          />
        </View>
        {second}
      </View>
      {halves && (
        <Segmented
          options={[
            { value: false, label: i18n.t('kit.time.am') },
            { value: true, label: i18n.t('kit.time.pm') },
          ]}
          value={clockOf(value, true).pm}
          onChange={(pm) => move(withHalf(value, pm))}
          label={label}
          style={styles.halves}
        />
      )}
    </View>
  );
}

/** Large enough at every text size. */
const BIG = { maxFontSizeMultiplier: 1 };

type StepsProps = {
  names: readonly (keyof typeof STEPS)[];
  low: boolean;
  from: { readonly current: number };
  onMove: (minutes: number) => void;
};

function Steps({ names, low, from, onMove }: StepsProps) {
  const { t } = useI18n();
  return (
    <View style={[styles.pair, low && styles.near]}>
      {names.map((name) => {
        const step: Step = STEPS[name];
        return (
          <StepButton
            key={name}
            aria-label={t(step.label)}
            onStep={(_, held) => onMove(step.from(from.current, held))}
            style={styles.button}
            pressedStyle={styles.pressed}
          >
            <Icon name={step.icon} size={20} color={color.aqua} />
          </StepButton>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 18 },
  clock: { alignItems: 'center', gap: 10 },
  low: { flexDirection: 'row' },
  /** As far apart as the digits. */
  pair: { flexDirection: 'row', gap: 24 },
  near: { gap: 8 },
  button: {
    width: 48,
    height: 48,
    borderRadius: 24,
    borderWidth: 1,
    borderColor: color.glassEdge,
    backgroundColor: color.glassHighlight,
    alignItems: 'center',
    justifyContent: 'center',
  },
  pressed: { backgroundColor: color.aquaGlow },
  face: {
    width: 148,
    flexDirection: 'row',
    justifyContent: 'center',
    paddingVertical: 4,
    borderRadius: 18,
    borderWidth: 1,
    borderColor: color.glassEdge,
    backgroundColor: color.glassHighlight,
  },
  typing: { borderColor: color.gold },
  digits: {
    ...tabular,
    fontFamily: font.numeral,
    fontSize: 46,
    lineHeight: 54,
    color: color.cream,
  },
  minute: { width: 52 },
  colon: {
    width: 16,
    textAlign: 'center',
    fontFamily: font.numeral,
    fontSize: 46,
    lineHeight: 54,
    color: color.cream,
  },
  /** Not typed yet. */
  open: { opacity: 0.4 },
  /** Lies over the digits, which stand for its text. */
  input: { ...StyleSheet.absoluteFill, borderRadius: 18, color: 'transparent' },
  halves: { width: 118 },
});
