import { type Ref, useRef } from 'react';
import { ScrollView, StyleSheet, type TextInput, View } from 'react-native';
import { withQuran } from '@/core/document/document';
import { QURAN_SEGS, type QuranSeg } from '@/core/document/terms';
import { jumpSpans, spanOf } from '@/core/quran-tab/read-lines';
import { EDGE_FADE } from '@/src/platform/fade-length';
import { Text } from '@/src/platform/text';
import { settings } from '@/src/state/settings';
import { SearchField } from '@/src/ui/controls/SearchField';
import { SEGMENT_LABEL_MAX_SCALE } from '@/src/ui/controls/Segmented';
import { useI18n } from '@/src/ui/i18n';
import { Icon } from '@/src/ui/icons/Icon';
import { useLayout } from '@/src/ui/layout';
import { COMPACT_HEIGHT } from '@/src/ui/page';
import { StickyHeader } from '@/src/ui/StickyHeader';
import { Tap } from '@/src/ui/Tap';
import { text } from '@/src/ui/text-styles';
import { color, tabular } from '@/src/ui/theme';
import { useOnChange } from '@/src/ui/use-on-change';
import { tabStyles } from './styles';

type Props = {
  query: string;
  onQuery: (query: string) => void;
  onFocus: () => void;
  onBlur: () => void;
  onSegment: (seg: QuranSeg) => void;
  /** The surah or juz whose chip is highlighted. */
  activeNumber: number;
  onJump: (number: number) => void;
  pad: { paddingLeft: number; paddingRight: number };
  field: Ref<TextInput>;
  /** Whether the list is under it, or about to be. */
  covers: boolean;
};

/** Stays at the top of the list: its segments, the search, and chips that scroll it to a number. */
export function ListToolbar({
  query,
  onQuery,
  onFocus,
  onBlur,
  onSegment,
  activeNumber,
  onJump,
  pad,
  field,
  covers,
}: Props) {
  const { t } = useI18n();
  const { compact, height } = useLayout();
  const { seg, grid } = settings.use(({ quran }) => ({ seg: quran.seg, grid: quran.listGrid }));
  const search = (
    <SearchField
      ref={field}
      label={t('qtab.search.label')}
      query={query}
      onQuery={onQuery}
      onFocus={onFocus}
      onBlur={onBlur}
      low
      placeholder={t('qtab.search.placeholder')}
    />
  );
  return (
    <StickyHeader
      testID="quran.read.sticky"
      ground="#081c29"
      covers={covers}
      style={[styles.band, height < COMPACT_HEIGHT && { gap: 5 }]}
    >
      <View style={[styles.row, pad]}>
        <View role="tablist" aria-label={t('qtab.seg.label')} style={styles.segments}>
          {QURAN_SEGS.map((each) => (
            <Tap
              key={each}
              role="tab"
              aria-label={t(`qtab.seg.${each}`)}
              aria-selected={each === seg}
              hitSlop={{ top: 4, bottom: 4 }}
              onPress={() => onSegment(each)}
              style={[styles.segment, each === seg && styles.chosen]}
              pressedStyle={tabStyles.pressed}
            >
              <Text
                numberOfLines={1}
                maxFontSizeMultiplier={SEGMENT_LABEL_MAX_SCALE}
                style={[text.chip, styles.caps, { color: each === seg ? color.aqua : color.cream2 }]}
              >
                {t(`qtab.seg.${each}`)}
              </Text>
            </Tap>
          ))}
        </View>
        {seg === 'surah' && (
          <Tap
            aria-label={t(grid ? 'qtab.view.list' : 'qtab.view.grid')}
            onPress={() => settings.update((now) => withQuran(now, { listGrid: !now.quran.listGrid }))}
            style={styles.toggle}
            pressedStyle={tabStyles.pressed}
          >
            <Icon name={grid ? 'lines' : 'grid'} size={20} color={color.aqua} />
          </Tap>
        )}
        {compact && <View style={styles.beside}>{search}</View>}
      </View>
      {!compact && <View style={pad}>{search}</View>}
      {query.trim() === '' && jumpSpans(seg).length > 0 && (
        <JumpChips key={seg} seg={seg} activeNumber={activeNumber} onJump={onJump} pad={pad} />
      )}
    </StickyHeader>
  );
}

const CHIP_STEP = 80;

function JumpChips({
  seg,
  activeNumber,
  onJump,
  pad,
}: Pick<Props, 'activeNumber' | 'onJump' | 'pad'> & { seg: QuranSeg }) {
  const { t, number } = useI18n();
  const row = useRef<ScrollView>(null);
  const { width } = useLayout();
  const at = spanOf(activeNumber);
  // A row with room for all chips loses its place.
  useOnChange([at, width], () => {
    row.current?.scrollTo({ x: Math.max(0, (at - 1) * CHIP_STEP) });
  });
  return (
    <ScrollView
      ref={row}
      horizontal
      showsHorizontalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      role="tablist"
      aria-label={t('qtab.jump.label')}
      contentContainerStyle={[styles.chips, pad]}
    >
      {jumpSpans(seg).map(([first, last], span) => {
        const [from, to] = [number(first), number(last)];
        return (
          <Tap
            key={first}
            role="tab"
            aria-label={t(seg === 'juz' ? 'qtab.jump.juzSpan' : 'qtab.jump.surahSpan', { from, to })}
            aria-selected={span === at}
            hitSlop={{ top: 3, bottom: 3 }}
            onPress={() => onJump(first)}
            style={[styles.chip, span === at && styles.lit]}
            pressedStyle={tabStyles.pressed}
          >
            <Text style={[text.chip, tabular, { color: span === at ? color.aqua : color.cream2 }]}>
              {from}–{to}
            </Text>
          </Tap>
        );
      })}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  band: { gap: 8, paddingTop: EDGE_FADE },
  row: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  segments: {
    flex: 1,
    flexDirection: 'row',
    padding: 3,
    borderWidth: 1,
    borderRadius: 23,
    borderColor: color.glassEdge,
    backgroundColor: 'rgba(6, 22, 35, 0.7)',
  },
  /** Segments are as wide as their words, and share the free room. */
  segment: {
    flexGrow: 1,
    minHeight: 38,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 4,
    borderRadius: 19,
  },
  chosen: { backgroundColor: 'rgba(111, 224, 239, 0.16)' },
  caps: { fontSize: 14, letterSpacing: 0.8, textTransform: 'uppercase' },
  toggle: {
    width: 46,
    height: 46,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderRadius: 23,
    borderColor: color.glassEdge,
    backgroundColor: 'rgba(6, 22, 35, 0.7)',
  },
  beside: { flex: 1 },
  chips: { gap: 7 },
  chip: {
    minWidth: CHIP_STEP - 7,
    minHeight: 38,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 12,
    borderWidth: 1,
    borderRadius: 19,
    borderColor: color.glassEdge,
  },
  lit: { borderColor: color.aqua, backgroundColor: 'rgba(111, 224, 239, 0.14)' },
});
