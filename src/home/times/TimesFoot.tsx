import { memo } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { Switch } from '@/src/ui/controls/Switch';
import { useI18n } from '@/src/ui/i18n';
import { Icon } from '@/src/ui/icons/Icon';
import { color, font, radius } from '@/src/ui/theme';
import { AMBER, FAINT_LINE, type TimesPanel } from './panel';
import { TimesText } from './TimesText';

type Props = { panel: TimesPanel; testID?: string };

/** Shows how the times are calculated, and switches the iqamah on the rail on or off. */
export const TimesFoot = memo(function TimesFoot({ panel: { view, sourceAmber, handlers }, testID }: Props) {
  const i18n = useI18n();
  const { railSwitch, foot } = view;
  const { method, detail, source, change } = foot;
  return (
    <View style={styles.foot}>
      {railSwitch && (
        <View style={styles.rail}>
          <TimesText size={17} style={styles.railLabel}>
            {railSwitch.label}
          </TimesText>
          <Switch
            on={railSwitch.on}
            label={railSwitch.label}
            onPress={() => handlers.onRailIqamah(!railSwitch.on)}
          />
        </View>
      )}
      <Pressable
        role="button"
        testID={testID}
        aria-label={[method, detail, source, change].filter(Boolean).join('. ')}
        accessibilityHint={i18n.t('home.calc.title')}
        onPress={handlers.onCalc}
        style={({ pressed }) => [styles.calculation, pressed && { opacity: 0.8 }]}
      >
        <Icon name="mapPin" size={20} color={color.aqua} />
        <View style={styles.words}>
          <TimesText numberOfLines={2} style={styles.method}>
            {method}
          </TimesText>
          <TimesText numberOfLines={3} size={14}>
            {detail}
          </TimesText>
          {source !== '' && (
            <TimesText numberOfLines={3} size={14} style={sourceAmber && { color: AMBER }}>
              {source}
            </TimesText>
          )}
        </View>
        <TimesText size={15} style={styles.change}>{`${change} ›`}</TimesText>
      </Pressable>
    </View>
  );
});

const styles = StyleSheet.create({
  foot: {
    paddingHorizontal: 14,
    paddingBottom: 14,
    paddingTop: 8,
    gap: 6,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderColor: FAINT_LINE,
  },
  rail: { minHeight: 48, flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 4 },
  railLabel: { flex: 1, color: color.cream },
  calculation: {
    minHeight: 52,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingVertical: 9,
    paddingHorizontal: 14,
    borderWidth: 1,
    borderRadius: radius.strip,
    borderColor: color.glassEdge,
  },
  words: { flex: 1 },
  method: { fontFamily: font.textStrong, color: color.cream },
  change: { color: color.aqua },
});
