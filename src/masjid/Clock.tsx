import { useEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { clockOf, stepHour, stepMinute, withHalf } from '@/core/masjid/iqamah-edit';
import { hasHalves, minutesLabel } from '@/core/text/date-forms';
import type { TextKey } from '@/core/text/en';
import { Text } from '@/src/platform/text';
import { Segmented } from '@/src/ui/controls/Segmented';
import { type OnStep, StepButton } from '@/src/ui/controls/StepButton';
import { useI18n } from '@/src/ui/i18n';
import { Icon } from '@/src/ui/icons/Icon';
import { useLayout } from '@/src/ui/layout';
import { color, font, tabular } from '@/src/ui/theme';

type Props = { minutes: number; onChange: (minutes: number) => void };

/** A time of the day, set by the plus and minus of its hour and its minutes. */
export function Clock({ minutes, onChange }: Props) {
  const i18n = useI18n();
  const halves = hasHalves(i18n);
  const { hour, minute, pm } = clockOf(minutes, halves);
  // A fast hold steps again before the owner has passed the new time back.
  const latest = useRef(minutes);
  useEffect(() => {
    latest.current = minutes;
  });
  const change = (next: number) => {
    latest.current = next;
    onChange(next);
  };
  const hours = (way: 1 | -1) => () => change(stepHour(latest.current, way));
  const single =
    (way: 1 | -1): OnStep =>
    (_, held) =>
      change(stepMinute(latest.current, way, held));
  return (
    <View style={styles.clock}>
      <Column up="masjidAdd.clock.hourUp" down="masjidAdd.clock.hourDown" step={hours}>
        <Text aria-label={minutesLabel(i18n, minutes)} aria-live="polite" style={styles.digits}>
          {hour}
        </Text>
      </Column>
      <Text aria-hidden style={styles.digits}>
        :
      </Text>
      <Column up="masjidAdd.clock.minuteUp" down="masjidAdd.clock.minuteDown" step={single}>
        <Text aria-hidden style={styles.digits}>
          {minute}
        </Text>
      </Column>
      {halves && (
        <Segmented
          options={[
            { value: false, label: i18n.t('kit.time.am') },
            { value: true, label: i18n.t('kit.time.pm') },
          ]}
          value={pm}
          onChange={(half) => change(withHalf(minutes, half))}
          label={minutesLabel(i18n, minutes)}
          style={styles.halves}
        />
      )}
    </View>
  );
}

type ColumnProps = { up: TextKey; down: TextKey; step: (way: 1 | -1) => OnStep; children: React.ReactNode };

/** A value between its plus above and its minus below; in a low window they stand beside it. */
export function Column({ up, down, step, children }: ColumnProps) {
  const { t } = useI18n();
  const { compact } = useLayout();
  const button = (way: 1 | -1) => (
    <StepButton
      aria-label={t(way > 0 ? up : down)}
      onStep={step(way)}
      style={styles.button}
      pressedStyle={styles.pressed}
    >
      <Icon name={way > 0 ? 'plus' : 'minus'} size={20} color={color.aqua} />
    </StepButton>
  );
  return (
    <View style={[styles.column, compact && styles.row]}>
      {button(1)}
      {children}
      {button(-1)}
    </View>
  );
}

const styles = StyleSheet.create({
  clock: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 14,
    paddingVertical: 8,
  },
  column: { alignItems: 'center', gap: 8 },
  /** Reads from less to more, as the column does from below. */
  row: { flexDirection: 'row-reverse' },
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
  digits: {
    ...tabular,
    minWidth: 56,
    textAlign: 'center',
    fontFamily: font.numeral,
    fontSize: 46,
    lineHeight: 54,
    color: color.cream,
  },
  halves: { marginLeft: 10, width: 118 },
});
