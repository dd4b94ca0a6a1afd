import { useEffect, useRef } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import type { Stop } from '@/core/hifz/course';
import { Text } from '@/src/platform/text';
import { selectedProps } from '@/src/platform/toggle-props';
import { useI18n } from '@/src/ui/i18n';
import { Icon } from '@/src/ui/icons/Icon';
import { Tap } from '@/src/ui/Tap';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';
import { HIFZ_GREEN } from '../parts';

/** Width of a chip with its gap. */
const CHIP = 52;
/** How much of the row stays visible before the current ayah. */
const CHIPS_BEFORE = 120;

type ChipsProps = { course: readonly Stop[]; at: number; onGo: (index: number) => void };

/** The ayahs of the lesson. Earlier ones are ticked; a press goes to any of them. */
export function AyahChips({ course, at, onGo }: ChipsProps) {
  const { t, number } = useI18n();
  const ayahs = course.filter(({ kind }) => kind === 'ayah');
  const row = useRef<ScrollView>(null);
  useEffect(() => row.current?.scrollTo({ x: Math.max(0, at * CHIP - CHIPS_BEFORE) }), [at]);
  return (
    <ScrollView
      ref={row}
      horizontal
      showsHorizontalScrollIndicator={false}
      style={styles.chipRow}
      contentContainerStyle={styles.chips}
    >
      {ayahs.map(({ index, from }) => (
        <Tap
          key={index}
          aria-label={t('hifzR2.chip.go', { n: number(from) })}
          {...selectedProps(index === at)}
          onPress={() => onGo(index)}
          style={[styles.chip, index < at && styles.chipDone, index === at && styles.chipNow]}
          pressedStyle={{ opacity: 0.7 }}
        >
          {index < at ? (
            <Icon name="check" size={16} color={HIFZ_GREEN} />
          ) : (
            <Text style={[text.chip, index === at && { color: color.aqua }]}>{number(from)}</Text>
          )}
        </Tap>
      ))}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  chipRow: { flexGrow: 0 },
  chips: { flexGrow: 1, justifyContent: 'center', gap: 8 },
  chip: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderRadius: 22,
    borderColor: color.glassEdge,
  },
  chipDone: { borderColor: HIFZ_GREEN },
  chipNow: { borderColor: color.aqua, backgroundColor: 'rgba(111, 224, 239, 0.14)' },
});
