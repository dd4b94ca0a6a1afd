import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import type { SurahTabRow } from '@/core/quran-tab/surah-rows';
import { Text } from '@/src/platform/text';
import { selectedProps } from '@/src/platform/toggle-props';
import { Icon } from '@/src/ui/icons/Icon';
import { Tap } from '@/src/ui/Tap';
import { text } from '@/src/ui/text-styles';
import { color, tabular } from '@/src/ui/theme';
import { CornerName } from './Names';

type Props = {
  row: SurahTabRow;
  /** Shows the surah's juz, for lists without juz headings. */
  withJuz?: boolean;
  large?: boolean;
  /** This surah is open beside the list. */
  current?: boolean;
  onPress: (row: SurahTabRow) => void;
};

/** A surah in a list. */
export const SurahRow = memo(({ row, withJuz, large, current = false, onPress }: Props) => (
  <Tap
    aria-label={row.label}
    {...selectedProps(current)}
    onPress={() => onPress(row)}
    style={[styles.row, current && styles.current]}
    pressedStyle={styles.pressed}
  >
    <View style={styles.medal}>
      <View style={styles.square} />
      <View style={[styles.square, styles.turned]} />
      <Text maxFontSizeMultiplier={1.2} style={[text.chip, tabular, styles.number]}>
        {row.numberText}
      </Text>
    </View>
    <View style={styles.words}>
      <Text numberOfLines={1} style={large ? text.cardTitle : text.name}>
        {row.name}
      </Text>
      <View style={styles.meta}>
        <Revealed at={row.revealed} />
        <Text numberOfLines={2} maxFontSizeMultiplier={1.5} style={[text.fine, styles.shrinks]}>
          {withJuz ? row.metaJuz : row.meta}
        </Text>
      </View>
    </View>
    <CornerName surah={row.number} style={[styles.name, large && styles.largeName]} />
  </Tap>
));

/** Where a surah was revealed. */
export const Revealed = ({ at }: { at: SurahTabRow['revealed'] }) => (
  <View style={styles.revealed}>
    <Icon
      name={at === 'makkah' ? 'kaaba' : 'madinah'}
      size={15}
      color={at === 'makkah' ? color.goldLine : '#86d1a4'}
    />
  </View>
);

const MEDAL = 28;

const styles = StyleSheet.create({
  row: {
    flex: 1,
    minWidth: 0,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    paddingStart: 8,
    paddingEnd: 4,
    borderBottomWidth: 1,
    borderBottomColor: color.hairline,
  },
  current: {
    backgroundColor: 'rgba(111, 224, 239, 0.09)',
    boxShadow: `inset 3px 0 0 ${color.aqua}`,
  },
  pressed: { backgroundColor: 'rgba(111, 224, 239, 0.06)' },
  medal: { width: 42, height: 42, alignItems: 'center', justifyContent: 'center' },
  square: {
    position: 'absolute',
    width: MEDAL,
    height: MEDAL,
    borderWidth: 1,
    borderRadius: 3,
    borderColor: '#c9a96e99',
  },
  turned: { transform: [{ rotate: '45deg' }] },
  number: { fontSize: 14, color: color.cream },
  words: { flex: 1, minWidth: 0, gap: 1 },
  meta: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  shrinks: { flexShrink: 1 },
  revealed: { flexShrink: 0 },
  name: { fontSize: 30, lineHeight: 44, color: color.cream },
  largeName: { fontSize: 36 },
});
