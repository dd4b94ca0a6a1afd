import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { layerDir, translationInUse } from '@/core/document/layers';
import { withoutNumber } from '@/core/quran/words';
import type { JuzCell as JuzView } from '@/core/quran-tab/juz-cells';
import type { SavedBookmark, SavedNote } from '@/core/quran-tab/saved';
import type { SurahTabRow } from '@/core/quran-tab/surah-rows';
import { FitText } from '@/src/platform/fit-text';
import { TAILS, Text } from '@/src/platform/text';
import { selectedProps } from '@/src/platform/toggle-props';
import { MUSHAF_FONT } from '@/src/quran/fonts';
import { SurahName, useSignsFit } from '@/src/quran/Names';
import { Revealed } from '@/src/quran/SurahRow';
import { quranText, useLayers } from '@/src/quran/text';
import { directionStyle } from '@/src/reader/direction-style';
import { settings } from '@/src/state/settings';
import { useI18n } from '@/src/ui/i18n';
import { Icon } from '@/src/ui/icons/Icon';
import { Tap } from '@/src/ui/Tap';
import { text } from '@/src/ui/text-styles';
import { color, font, tabular } from '@/src/ui/theme';
import { tabStyles } from './styles';

type SurahCellProps = {
  row: SurahTabRow;
  /** Whether it spans two columns. */
  wide: boolean;
  current: boolean;
  onPress: (row: SurahTabRow) => void;
};

/** A surah in the grid. */
export const SurahCell = memo(({ row, wide, current, onPress }: SurahCellProps) => (
  <Tap
    aria-label={row.label}
    {...selectedProps(current)}
    onPress={() => onPress(row)}
    style={[tabStyles.card, styles.cell, wide && styles.wide, current && styles.current]}
    pressedStyle={tabStyles.pressed}
  >
    <View style={styles.corners}>
      <Text maxFontSizeMultiplier={1.3} style={[text.chip, tabular, { color: color.cream3 }]}>
        {row.numberText}
      </Text>
      <Revealed at={row.revealed} />
    </View>
    <SurahName decorative surah={row.number} style={styles.calligraphy} />
    <View style={wide ? styles.wideWords : styles.cellWords}>
      <Text numberOfLines={1} maxFontSizeMultiplier={1.3} style={text.smallName}>
        {row.name}
      </Text>
      <Text numberOfLines={useSignsFit() ? 1 : 2} style={text.fine}>
        {row.cellMeta}
      </Text>
    </View>
  </Tap>
));

type JuzCellProps = { cell: JuzView; onPress: (cell: JuzView) => void };

export const JuzCell = memo(({ cell, onPress }: JuzCellProps) => (
  <Tap
    aria-label={cell.label}
    onPress={() => onPress(cell)}
    style={[tabStyles.card, styles.juz, cell.here && styles.here]}
    pressedStyle={tabStyles.pressed}
  >
    <Text numberOfLines={1} style={[text.label, cell.here && styles.gold]}>
      {cell.kicker} {cell.numberText}
    </Text>
    <Text numberOfLines={1} maxFontSizeMultiplier={1} style={styles.arabic}>
      {cell.arabic}
    </Text>
    <FitText lines={cell.name.includes(' ') ? 2 : 1} style={text.smallName}>
      {cell.name}
    </FitText>
    <Text numberOfLines={3} style={text.fine}>
      {cell.start}
    </Text>
    {cell.here && (
      <Text numberOfLines={2} style={[text.label, styles.gold]}>
        {cell.hereText}
      </Text>
    )}
  </Tap>
));

type SavedRowProps = {
  row: SavedBookmark;
  onPress: (row: SavedBookmark) => void;
  onRemove: (row: SavedBookmark) => void;
};

const MADINAH = 'ar-madinah';

export const SavedRow = memo(({ row, onPress, onRemove }: SavedRowProps) => {
  const { t } = useI18n();
  const translation = settings.use(translationInUse);
  useLayers([MADINAH]);
  useLayers(translation === 'off' ? [] : [translation]);
  /** Empty for a page, and until the text has loaded. */
  const ayahIn = (layer: string) => (row.kind === 'ayah' ? quranText.ayah(layer, row.surah, row.ayah) : '');
  const ayah = ayahIn(MADINAH);
  const meaning = ayahIn(translation);
  return (
    <View style={styles.row}>
      <Tap
        aria-label={`${row.title}. ${row.meta}`}
        onPress={() => onPress(row)}
        style={styles.rowMain}
        pressedStyle={tabStyles.pressed}
      >
        <Icon name="bookmarkOn" size={20} color={color.gold} />
        <View style={styles.words}>
          <Text numberOfLines={2} style={text.name}>
            {row.title}
          </Text>
          <Text numberOfLines={1} style={text.help}>
            {row.meta}
          </Text>
          {ayah !== '' && (
            <Text numberOfLines={1} style={styles.ayah}>
              {withoutNumber(ayah)}
            </Text>
          )}
          {meaning !== '' && (
            <Text numberOfLines={2} style={[text.detail, directionStyle(layerDir(translation), 15)]}>
              {meaning}
            </Text>
          )}
        </View>
      </Tap>
      <Tap
        aria-label={`${t('qtab.saved.remove')}, ${row.title}`}
        onPress={() => onRemove(row)}
        style={styles.remove}
        pressedStyle={tabStyles.pressed}
      >
        <Icon name="close" size={18} color={color.cream3} />
      </Tap>
    </View>
  );
});

type NoteRowProps = { row: SavedNote; onPress: (row: SavedNote) => void };

export const NoteRow = memo(({ row, onPress }: NoteRowProps) => (
  <Tap
    aria-label={`${row.title}. ${row.text}`}
    onPress={() => onPress(row)}
    style={[styles.row, styles.rowMain]}
    pressedStyle={tabStyles.pressed}
  >
    <Icon name="note" size={20} color={color.gold} />
    <View style={styles.words}>
      <Text numberOfLines={1} style={text.name}>
        {row.title}
      </Text>
      <Text numberOfLines={4} style={text.body}>
        {row.text}
      </Text>
    </View>
  </Tap>
));

const styles = StyleSheet.create({
  cell: { flex: 1, alignItems: 'center', paddingVertical: 10, paddingHorizontal: 12 },
  wide: { flexDirection: 'row-reverse', gap: 12, paddingHorizontal: 16 },
  current: { borderColor: color.aqua, backgroundColor: 'rgba(111, 224, 239, 0.09)' },
  corners: {
    position: 'absolute',
    top: 9,
    left: 12,
    right: 12,
    flexDirection: 'row',
    justifyContent: 'space-between',
  },
  calligraphy: { fontSize: 42, lineHeight: 60, color: color.cream },
  cellWords: { width: '100%', alignItems: 'center' },
  wideWords: { flex: 1 },

  juz: { flex: 1, justifyContent: 'center', gap: 2, paddingVertical: 10, paddingHorizontal: 14 },
  here: { borderColor: color.gold, backgroundColor: 'rgba(245, 194, 124, 0.12)' },
  gold: { color: color.gold },
  arabic: {
    ...TAILS,
    fontFamily: font.arabic,
    fontSize: 22,
    lineHeight: 38,
    color: color.cream,
    textAlign: 'right',
    writingDirection: 'rtl',
  },

  row: {
    flex: 1,
    minWidth: 0,
    flexDirection: 'row',
    borderBottomWidth: 1,
    borderBottomColor: color.hairline,
  },
  rowMain: {
    flex: 1,
    minWidth: 0,
    minHeight: 72,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    paddingVertical: 12,
    paddingStart: 8,
  },
  words: { flex: 1, minWidth: 0, gap: 2 },
  ayah: {
    fontFamily: MUSHAF_FONT,
    fontSize: 20,
    lineHeight: 38,
    color: color.cream,
    textAlign: 'right',
    writingDirection: 'rtl',
  },
  remove: { width: 48, alignItems: 'center', justifyContent: 'center' },
});
