import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { minutesLabel, usesAmPm } from '@/core/text/date-forms';
import type { TextKey } from '@/core/text/en';
import {
  firstTwoDigits,
  invalidParts,
  isHourComplete,
  parseTime,
  stepHour,
  stepMinute,
  type TimeFields,
  toTimeFields,
  withHalf,
} from '@/core/text/time-field';
import { Text } from '@/src/platform/text';
import { TextInput } from '@/src/platform/text-input';
import { useI18n } from '@/src/ui/i18n';
import { Icon, type IconName } from '@/src/ui/icons/Icon';
import { LiveText } from '@/src/ui/LiveRegion';
import { useLayout } from '@/src/ui/layout';
import { color, font, tabular } from '@/src/ui/theme';
import { Segmented } from './Segmented';
import { StepButton } from './StepButton';

type Props = {
  /** A minute of the day, or null for none. */
  value: number | null;
  onChange: (minutes: number | null) => void;
  label: string;
  /** Whether an empty field starts with PM. */
  defaultPm?: boolean;
  /** Also marks an empty field as invalid. */
  needed?: boolean;
  /** Called with true while the typed text isn't a time. `value` then still has the previous one. */
  onWrong?: (wrong: boolean) => void;
  /** Hides the plus and minus buttons. */
  plain?: boolean;
  style?: StyleProp<ViewStyle>;
};

type TimeStep = { label: TextKey; icon: IconName; from: (now: number, held: boolean) => number };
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
} satisfies Record<string, TimeStep>;

/** The buttons above and below the digits. In a low window they are at the sides. */
const UPRIGHT: (keyof typeof STEPS)[][] = [
  ['hourUp', 'minuteUp'],
  ['hourDown', 'minuteDown'],
];
const LOW: typeof UPRIGHT = [
  ['hourDown', 'hourUp'],
  ['minuteDown', 'minuteUp'],
];

/** Edits a time of the day, by typing or with plus and minus buttons for the hour and the minutes. */
export function TimeField({
  value,
  onChange,
  label,
  defaultPm = true,
  needed,
  onWrong,
  plain,
  style,
}: Props) {
  const i18n = useI18n();
  const { compact } = useLayout();
  const halves = usesAmPm(i18n);
  const minuteBox = useRef<TextInput>(null);
  const [fields, setFields] = useState(() => toTimeFields(value, halves, defaultPm));
  const [known, setKnown] = useState(value);
  if (value !== known) {
    setKnown(value);
    const typed = parseTime(fields, halves);
    if (typed !== undefined && typed !== value) setFields(toTimeFields(value, halves, defaultPm));
  }

  const parts = invalidParts(fields, halves);
  const wrong = { ...parts, hour: parts.hour || (needed === true && fields.hour === '') };
  const notify = useEffectEvent((is: boolean) => onWrong?.(is));
  const isWrong = wrong.hour || wrong.minute;
  useEffect(() => {
    notify(isWrong);
    return () => notify(false);
  }, [isWrong]);

  // A fast hold steps again before the parent has passed the new time.
  const latest = useRef(0);
  useEffect(() => {
    latest.current = value ?? withHalf(0, defaultPm);
  });
  const move = (next: number) => {
    latest.current = next;
    setFields(toTimeFields(next, halves, defaultPm));
    onChange(next);
  };
  const edit = (change: Partial<TimeFields>) => {
    const next = { ...fields, ...change };
    setFields(next);
    const time = parseTime(next, halves);
    if (time !== undefined && time !== value) onChange(time);
  };

  const [first, second] = (compact ? LOW : UPRIGHT).map(
    (names) => !plain && <Steps names={names} low={compact} from={latest} onMove={move} />,
  );
  const box = (part: 'hour' | 'minute') => ({
    ...BIG,
    'aria-label': `${label}, ${i18n.t(`time.${part}`)}`,
    'aria-invalid': wrong[part],
    inputMode: 'numeric' as const,
    selectTextOnFocus: true,
    placeholder: '--',
    placeholderTextColor: wrong[part] ? color.error : color.cream3,
    selectionColor: color.aqua,
    value: fields[part],
    style: [styles.digits, wrong[part] && styles.wrong],
  });
  return (
    <View role="group" aria-label={label} style={[styles.row, style]}>
      <View style={[styles.clock, compact && styles.low]}>
        {first}
        <View style={styles.face}>
          <LiveText style={styles.said}>{value === null ? '' : minutesLabel(i18n, value)}</LiveText>
          <TextInput
            {...box('hour')}
            returnKeyType="next"
            submitBehavior="submit"
            onSubmitEditing={() => minuteBox.current?.focus()}
            onChangeText={(text) => {
              const hour = firstTwoDigits(text);
              edit({ hour });
              if (isHourComplete(hour, halves)) minuteBox.current?.focus();
            }}
          />
          <Text {...BIG} aria-hidden style={styles.colon}>
            :
          </Text>
          <TextInput
            {...box('minute')}
            ref={minuteBox}
            returnKeyType="done"
            onChangeText={(text) => edit({ minute: firstTwoDigits(text) })}
            onBlur={() => fields.minute.length === 1 && edit({ minute: `0${fields.minute}` })}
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
          value={fields.pm}
          onChange={(pm) => edit({ pm })}
          label={label}
          style={styles.halves}
        />
      )}
    </View>
  );
}

/** Ignores the system's text size, as the digits are already large. */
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
        const step: TimeStep = STEPS[name];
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
  /** The gap of the digits. */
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
  face: { flexDirection: 'row', alignItems: 'center' },
  /** Invisible text that lets screen readers announce the new time after plus and minus. */
  said: { position: 'absolute', color: 'transparent', pointerEvents: 'none' },
  digits: {
    ...tabular,
    width: 72,
    paddingVertical: 4,
    paddingHorizontal: 0,
    borderRadius: 18,
    borderWidth: 1,
    borderColor: color.glassEdge,
    backgroundColor: color.glassHighlight,
    textAlign: 'center',
    fontFamily: font.numeral,
    fontSize: 44,
    lineHeight: 54,
    color: color.cream,
  },
  wrong: { borderColor: color.error, color: color.error },
  colon: {
    width: 16,
    textAlign: 'center',
    fontFamily: font.numeral,
    fontSize: 44,
    lineHeight: 54,
    color: color.cream,
  },
  halves: { width: 118 },
});
