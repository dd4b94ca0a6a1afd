import { Pressable, StyleSheet, View } from 'react-native';
import type { RemindView } from '@/core/plans/card';
import type { PlanMini } from '@/core/plans/deck-row';
import { Text } from '@/src/platform/text';
import { READING_INK } from '@/src/quran/inks';
import { SwitchTrack } from '@/src/ui/controls/Switch';
import { useI18n } from '@/src/ui/i18n';
import { Tap } from '@/src/ui/Tap';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';

/** The colour of what is done, and of a plan on track. */
export const PLAN_GREEN = READING_INK.green;

type RemindProps = { remind: RemindView; onPress: () => void; testID: string };

/** The whole row is the switch. A plan without a time can't remind: then a press asks for one. */
export function RemindRow({ remind: { on, can, line }, onPress, testID }: RemindProps) {
  const { t } = useI18n();
  return (
    <Pressable
      role="switch"
      aria-label={t('plan.remind')}
      aria-checked={on}
      accessibilityHint={line}
      onPress={onPress}
      testID={testID}
      style={({ pressed }) => [styles.remind, pressed && { opacity: 0.8 }]}
    >
      <View style={styles.words}>
        <Text style={text.name}>{t('plan.remind')}</Text>
        <Text style={text.help}>{line}</Text>
      </View>
      <View style={!can && { opacity: 0.5 }}>
        <SwitchTrack on={on} />
      </View>
    </Pressable>
  );
}

type MiniProps = { plan: PlanMini; onPress: () => void; testID: string };

export function PlanMiniRow({ plan: { name, color: tint, line }, onPress, testID }: MiniProps) {
  const { t } = useI18n();
  return (
    <Tap
      aria-label={t('plan.rowLabel', { name, line })}
      onPress={onPress}
      testID={testID}
      style={styles.mini}
      pressedStyle={{ opacity: 0.7 }}
    >
      <View style={[styles.dot, { backgroundColor: READING_INK[tint] }]} />
      <Text numberOfLines={2} style={[text.detail, styles.words]}>
        <Text style={text.smallName}>{name}</Text> · {line}
      </Text>
      <Text aria-hidden style={text.link}>
        ›
      </Text>
    </Tap>
  );
}

const styles = StyleSheet.create({
  remind: {
    minHeight: 56,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    paddingTop: 12,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderColor: color.glassEdge,
  },
  words: { flex: 1 },
  mini: { minHeight: 48, flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 4 },
  dot: { width: 10, height: 10, borderRadius: 5 },
});
