import { StyleSheet, View } from 'react-native';
import { clamp } from '@/core/numbers';
import { Text } from '@/src/platform/text';
import { useI18n } from '@/src/ui/i18n';
import { Icon } from '@/src/ui/icons/Icon';
import { color, font } from '@/src/ui/theme';
import { HIFZ_GREEN } from '../parts';

type StepStripProps = { steps: readonly string[]; at: number; bare?: boolean };

/** The steps of a lesson. `bare` leaves out their names where there is no room. */
export function StepStrip({ steps, at, bare = false }: StepStripProps) {
  const { t, number } = useI18n();
  const now = clamp(at, 0, steps.length - 1);
  return (
    <View
      accessible
      role="progressbar"
      aria-label={t('settingsR3.hifz.group.lesson')}
      aria-valuemin={1}
      aria-valuemax={steps.length}
      aria-valuenow={Math.max(1, at + 1)}
      aria-valuetext={steps[now]}
      testID="hifz.steps"
      style={[styles.strip, bare && styles.bareStrip]}
    >
      {steps.map((step, n) => (
        <View key={step} style={styles.step}>
          <View style={styles.dotRow}>
            <View style={[styles.line, n === 0 && styles.noLine, n <= at && styles.lineDone]} />
            <View style={[styles.dot, n < at && styles.dotDone, n === at && styles.dotNow]}>
              {n < at ? (
                <Icon name="check" size={13} color={color.night} />
              ) : (
                <Text allowFontScaling={false} style={[styles.dotText, n === at && { color: color.aqua }]}>
                  {number(n + 1)}
                </Text>
              )}
            </View>
            <View style={[styles.line, n === steps.length - 1 && styles.noLine, n < at && styles.lineDone]} />
          </View>
          {!bare && (
            <Text
              numberOfLines={2}
              maxFontSizeMultiplier={1.15}
              style={[styles.stepText, n === at && { color: color.cream }]}
            >
              {step}
            </Text>
          )}
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  strip: { flexDirection: 'row', alignItems: 'flex-start' },
  bareStrip: { width: 280 },
  step: { flex: 1, alignItems: 'center', gap: 5 },
  dotRow: { alignSelf: 'stretch', flexDirection: 'row', alignItems: 'center' },
  line: { flex: 1, height: 1.5, backgroundColor: color.glassEdge },
  noLine: { opacity: 0 },
  lineDone: { backgroundColor: HIFZ_GREEN },
  dot: {
    width: 26,
    height: 26,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderRadius: 13,
    borderColor: color.glassEdge,
  },
  dotDone: { borderColor: HIFZ_GREEN, backgroundColor: HIFZ_GREEN },
  dotNow: { borderWidth: 1.5, borderColor: color.aqua, boxShadow: '0 0 0 4px rgba(111, 224, 239, 0.18)' },
  dotText: { fontFamily: font.numeral, fontSize: 14, lineHeight: 18, color: color.cream3 },
  stepText: {
    alignSelf: 'stretch',
    fontFamily: font.ui,
    fontSize: 11,
    lineHeight: 13,
    letterSpacing: 0.5,
    textAlign: 'center',
    textTransform: 'uppercase',
    color: color.cream3,
  },
});
