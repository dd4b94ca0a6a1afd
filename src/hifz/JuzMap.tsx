import { useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ayahsCovered } from '@/core/hifz/portions';
import { hifzJuzCells, type JuzCell } from '@/core/hifz/side-view';
import type { Portion } from '@/core/quran/units';
import { Text } from '@/src/platform/text';
import { useI18n } from '@/src/ui/i18n';
import { Icon } from '@/src/ui/icons/Icon';
import { useLayout } from '@/src/ui/layout';
import { Tap } from '@/src/ui/Tap';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';
import { Divider, HIFZ_GREEN, HIFZ_GREEN_SOFT, hifzRowFill } from './parts';

const GAP = 5;
/** Keeps all thirty cells in view on a phone held sideways. */
const CELL_HEIGHT_MAX = 56;

type Props = {
  lessons: readonly Portion[];
  onOpen: (juz: number) => void;
  /** The map is the first in its column and needs less space above. */
  first: boolean;
};

/** The thirty juz, each filled as far as it is learned. */
export function JuzMap({ lessons, onOpen, first }: Props) {
  const i18n = useI18n();
  const { t, count } = i18n;
  const { kind, wide } = useLayout();
  const [width, setWidth] = useState(0);
  const { cells, learned } = useMemo(
    () => ({ cells: hifzJuzCells(lessons, i18n), learned: ayahsCovered(lessons) }),
    [lessons, i18n],
  );
  const columns = kind === 'tablet' && !wide ? 15 : 10;
  const side = Math.floor((100 * (width - GAP * (columns - 1))) / columns) / 100;
  const height = Math.min(CELL_HEIGHT_MAX, side * (kind === 'phone' ? 1.15 : wide ? 1 : 0.9));
  return (
    <>
      <Divider style={first && styles.first}>
        {t('hifzSide.map.title', { ayahs: count('ayah', learned) })}
      </Divider>
      <View
        testID="hifz.map"
        onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
        style={styles.cells}
      >
        {width > 0 &&
          cells.map((cell) => (
            <Cell key={cell.juz} {...cell} size={{ width: side, height }} onPress={() => onOpen(cell.juz)} />
          ))}
      </View>
      <View style={styles.hint}>
        <Icon name="mapPin" size={17} color={HIFZ_GREEN} />
        <Text style={[text.detail, styles.hintText]}>{t('hifzSide.map.hint')}</Text>
      </View>
      <View style={styles.legend}>
        <Legend fill={hifzRowFill} words={t('hifzSide.map.none')} />
        <Legend fill={HIFZ_GREEN_SOFT} words={t('hifzSide.map.some')} />
        <Legend fill={HIFZ_GREEN} words={t('hifzSide.map.full')} />
      </View>
    </>
  );
}

type CellProps = JuzCell & { size: { width: number; height: number }; onPress: () => void };

function Cell({ juz, state, percent, spoken, size, onPress }: CellProps) {
  const { number } = useI18n();
  const full = state === 'full';
  return (
    <Tap
      aria-label={spoken}
      onPress={onPress}
      style={[styles.cell, size, state === 'some' && styles.some]}
      pressedStyle={{ opacity: 0.7 }}
    >
      <View
        style={[styles.fill, { height: `${percent}%`, backgroundColor: full ? HIFZ_GREEN : HIFZ_GREEN_SOFT }]}
      />
      <Text allowFontScaling={false} style={[text.chip, full && { color: color.night }]}>
        {number(juz)}
      </Text>
    </Tap>
  );
}

const Legend = ({ fill, words }: { fill: string; words: string }) => (
  <View style={styles.key}>
    <View style={[styles.swatch, { backgroundColor: fill }]} />
    <Text style={text.fine}>{words}</Text>
  </View>
);

const styles = StyleSheet.create({
  first: { marginTop: 4 },
  cells: { flexDirection: 'row', flexWrap: 'wrap', gap: GAP },
  cell: {
    overflow: 'hidden',
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderRadius: 9,
    borderColor: color.glassEdge,
    backgroundColor: hifzRowFill,
  },
  some: { borderColor: 'rgba(134, 209, 164, 0.6)' },
  fill: { position: 'absolute', left: 0, right: 0, bottom: 0 },
  hint: { flexDirection: 'row', alignItems: 'center', gap: 8, marginTop: 14 },
  hintText: { flex: 1 },
  legend: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 18, rowGap: 6, marginTop: 8 },
  key: { flexDirection: 'row', alignItems: 'center', gap: 7 },
  swatch: { width: 12, height: 12, borderWidth: 1, borderRadius: 4, borderColor: color.glassEdge },
});
