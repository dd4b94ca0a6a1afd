import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { scriptLayer } from '@/core/document/layers';
import {
  ayahsOf,
  type RangeChoice,
  type RangeEdge,
  type RangeTyping,
  rangePart,
  rangeSummary,
  tileNumberSize,
  withEdge,
  withTyped,
} from '@/core/player/range';
import { surahName } from '@/core/player/texts';
import { SURAHS } from '@/core/quran/surahs';
import { useFontScale } from '@/src/platform/font-scale';
import { Text } from '@/src/platform/text';
import { TextInput } from '@/src/platform/text-input';
import { SurahName } from '@/src/quran/Names';
import { scriptAyah } from '@/src/quran/script-text';
import { quranText, useLayers } from '@/src/quran/text';
import { settings } from '@/src/state/settings';
import { Segmented } from '@/src/ui/controls/Segmented';
import { SmallButton } from '@/src/ui/controls/SmallButton';
import { Stepper } from '@/src/ui/controls/Stepper';
import { useI18n } from '@/src/ui/i18n';
import { useLayout } from '@/src/ui/layout';
import { PAGE_WIDTH } from '@/src/ui/page';
import { useSheetBody } from '@/src/ui/SheetBody';
import { text } from '@/src/ui/text-styles';
import { color, font, radius, tabular } from '@/src/ui/theme';

export type RangeState = { choice: RangeChoice; typing: RangeTyping | null };

type Props = RangeState & { onChange: (next: RangeState) => void; onOther: () => void };

/** Chooses all ayahs of a surah, or those from one to another, which the user steps to or types. */
export function RangeBody({ choice, typing, onChange, onOther }: Props) {
  const i18n = useI18n();
  const { t, number, count } = i18n;
  const { width } = useLayout();
  const shown = withTyped(choice, typing);
  const { surah, whole } = shown;
  const ayahs = ayahsOf(surah);
  const size = tileNumberSize(Math.min(width, PAGE_WIDTH), useFontScale(), String(ayahs).length);
  const summary = rangeSummary(rangePart(shown), i18n);
  // Tiles under each other don't fit above the keyboard: the phone itself keeps the typed one in sight.
  useStayAboveKeyboard(typing !== null && size !== null);

  const tile = (edge: RangeEdge) => (
    <Tile
      key={edge}
      edge={edge}
      range={shown}
      size={size ?? 34}
      typed={typing?.edge === edge ? typing.typed : null}
      onTyped={(typed) =>
        onChange(typed === null ? { choice: shown, typing: null } : { choice, typing: { edge, typed } })
      }
      onStep={(ayah) => onChange({ choice: withEdge(shown, edge, ayah), typing: null })}
    />
  );
  return (
    <View style={styles.all}>
      <View testID="range.card" style={styles.card}>
        <SurahName decorative surah={surah} style={styles.calligraphy} />
        <Text style={text.label}>{t('player.list.range.surah', { n: number(surah) })}</Text>
        <Text style={text.title}>{surahName(surah)}</Text>
        <View style={styles.foot}>
          <Text style={[text.detail, styles.grows]}>
            {t('player.list.range.meta', {
              meaning: SURAHS[surah - 1]?.meaning ?? '',
              ayahs: count('ayah', ayahs),
            })}
          </Text>
          <SmallButton label={t('player.list.range.other')} onPress={onOther} />
        </View>
      </View>
      <Segmented
        label={t('player.list.range.sub')}
        value={whole}
        onChange={(next) => onChange({ choice: { ...shown, whole: next }, typing: null })}
        options={[
          { value: true, label: t('player.list.range.whole') },
          { value: false, label: t('player.list.range.some') },
        ]}
      />
      {!whole && (
        <View testID="range.tiles" style={[styles.tiles, size === null && styles.stacked]}>
          {tile('from')}
          {tile('to')}
        </View>
      )}
      <View testID="range.summary" style={styles.foot}>
        <Text style={[text.name, tabular, styles.grows]}>{summary.count}</Text>
        <Text style={[text.detail, tabular]}>{summary.pages}</Text>
      </View>
    </View>
  );
}

type TileProps = {
  edge: RangeEdge;
  range: RangeChoice;
  size: number;
  /** The text that the user is typing, or null. */
  typed: string | null;
  onTyped: (typed: string | null) => void;
  onStep: (ayah: number) => void;
};

function Tile({ edge, range, size, typed, onTyped, onStep }: TileProps) {
  const { t, number } = useI18n();
  const ayah = range[edge];
  const label = t(`player.list.range.${edge}.label`);
  return (
    <View testID={`range.tile.${edge}`} style={styles.tile}>
      <Text style={text.label}>{t(`player.list.range.${edge}.tile`)}</Text>
      <Stepper
        plain
        label={label}
        value={ayah}
        min={1}
        max={ayahsOf(range.surah)}
        onChange={onStep}
        style={styles.stepper}
        middle={
          <TextInput
            aria-label={label}
            value={typed ?? number(ayah)}
            placeholder={number(ayah)}
            placeholderTextColor={color.cream3}
            selectionColor={color.aqua}
            inputMode="numeric"
            maxLength={4}
            returnKeyType="done"
            autoCorrect={false}
            onFocus={() => onTyped('')}
            onChangeText={onTyped}
            onBlur={() => typed !== null && onTyped(null)}
            style={[styles.number, { fontSize: size, lineHeight: size + 8 }]}
          />
        }
      />
      <AyahWords surah={range.surah} ayah={ayah} />
    </View>
  );
}

/** Shows the first words of an ayah, so that the user recognises it. */
function AyahWords({ surah, ayah }: { surah: number; ayah: number }) {
  const script = settings.use((now) => scriptLayer(now)?.id ?? 'ar-madinah');
  useLayers([script]);
  const { body, family } = scriptAyah(quranText, settings.read(), surah, ayah);
  return (
    <Text testID="range.words" numberOfLines={1} style={[styles.words, { fontFamily: family }]}>
      {body}
    </Text>
  );
}

/** Keeps the tiles above the keyboard while the user types a number. */
function useStayAboveKeyboard(typing: boolean) {
  const sheet = useSheetBody();
  useEffect(() => {
    if (!typing || !sheet) return;
    sheet.holdEnd(true);
    return () => sheet.holdEnd(false);
  }, [typing, sheet]);
}

const styles = StyleSheet.create({
  all: { gap: 16, paddingBottom: 16 },
  card: {
    overflow: 'hidden',
    gap: 3,
    padding: 16,
    borderWidth: 1,
    borderRadius: radius.strip,
    borderColor: color.glassEdge,
    backgroundColor: '#0d3042',
  },
  calligraphy: { position: 'absolute', top: 2, right: 16, fontSize: 52, lineHeight: 76, color: color.cream },
  foot: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  grows: { flex: 1 },
  tiles: { flexDirection: 'row', gap: 10 },
  stacked: { flexDirection: 'column' },
  tile: {
    flexGrow: 1,
    flexBasis: 0,
    minWidth: 0,
    alignItems: 'center',
    paddingVertical: 10,
    paddingHorizontal: 6,
    borderWidth: 1,
    borderRadius: 18,
    borderColor: color.glassEdge,
  },
  stepper: { alignSelf: 'stretch', gap: 0 },
  number: {
    ...tabular,
    flex: 1,
    minWidth: 0,
    padding: 0,
    textAlign: 'center',
    fontFamily: font.numeral,
    color: color.cream,
  },
  words: {
    maxWidth: '100%',
    paddingHorizontal: 8,
    fontSize: 18,
    lineHeight: 36,
    textAlign: 'center',
    writingDirection: 'rtl',
    color: color.cream2,
  },
});
