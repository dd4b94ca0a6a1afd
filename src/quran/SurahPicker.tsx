import { useDeferredValue, useMemo, useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { searchJumps, searchSurahRows } from '@/core/quran-tab/jumps';
import { jumpSpans, LINE_HEIGHT } from '@/core/quran-tab/read-lines';
import { surahTabRows } from '@/core/quran-tab/surah-rows';
import { useFontScale } from '@/src/platform/font-scale';
import { Text } from '@/src/platform/text';
import { SearchField } from '@/src/ui/controls/SearchField';
import { useI18n } from '@/src/ui/i18n';
import { LiveText } from '@/src/ui/LiveRegion';
import { useLayout } from '@/src/ui/layout';
import { Tap } from '@/src/ui/Tap';
import { text } from '@/src/ui/text-styles';
import { color, tabular } from '@/src/ui/theme';
import { useStableCallbacks } from '@/src/ui/use-stable-callbacks';
import { JumpRowButton } from './JumpRowButton';
import { SurahRow } from './SurahRow';

type Props = {
  /** With an ayah if the user searched for one. */
  onPick: (surah: number, ayah?: number) => void;
  /** The surah to mark, near which the list begins. */
  current?: number;
  /** Room at both sides, and under the last surah. */
  pad?: number;
  bottom?: number;
  large?: boolean;
};

const FIRST_ROWS = 12;

/** A list to choose a surah from, by scrolling or searching. Fills its parent. */
export function SurahPicker({ onPick, current = 0, pad = 16, bottom = 24, large = false }: Props) {
  const i18n = useI18n();
  const { t, number } = i18n;
  const { compact, kind } = useLayout();
  const rowHeight = LINE_HEIGHT.rows * Math.max(1, useFontScale());
  const [query, setQuery] = useState('');
  const list = useRef<ScrollView>(null);
  const all = useMemo(() => surahTabRows(i18n), [i18n]);
  const blank = query.trim() === '';
  const rows = useMemo(() => searchSurahRows(all, query), [all, query]);
  const jumps = useMemo(() => (blank ? [] : searchJumps(query, i18n)), [blank, query, i18n]);
  const start = current > 3 ? current - 2 : 0;
  const drawn = useDeferredValue(rows, rows.slice(0, start + FIRST_ROWS));
  const { pick } = useStableCallbacks({ pick: (row: { number: number }) => onPick(row.number) });
  const begun = useRef(false);
  const begin = () => {
    if (begun.current) return;
    begun.current = true;
    if (start > 0) list.current?.scrollTo({ y: start * rowHeight, animated: false });
  };
  return (
    <View testID="surahs" style={styles.all}>
      <View style={[styles.search, { paddingHorizontal: pad }]}>
        <SearchField
          label={t('qtab.search.label')}
          query={query}
          onQuery={setQuery}
          placeholder={t('qtab.search.surah')}
        />
      </View>
      {blank && !compact && (
        <ScrollView
          horizontal
          showsHorizontalScrollIndicator={false}
          keyboardShouldPersistTaps="handled"
          style={styles.spans}
          contentContainerStyle={[styles.chips, { paddingHorizontal: pad }]}
        >
          {jumpSpans('surah').map(([first, last]) => {
            const [from, to] = [number(first), number(last)];
            return (
              <Tap
                key={first}
                aria-label={t('qtab.jump.surahSpan', { from, to })}
                onPress={() => list.current?.scrollTo({ y: (first - 1) * rowHeight })}
                style={styles.chip}
                pressedStyle={{ opacity: 0.7 }}
              >
                <Text style={[text.chip, tabular, { color: color.cream2 }]}>
                  {from}–{to}
                </Text>
              </Tap>
            );
          })}
        </ScrollView>
      )}
      <ScrollView
        ref={list}
        onContentSizeChange={begin}
        keyboardShouldPersistTaps="handled"
        style={styles.list}
        contentContainerStyle={{ paddingHorizontal: pad, paddingBottom: bottom }}
      >
        {jumps.map((jump) => (
          <JumpRowButton key={jump.key} jump={jump} onPress={({ surah, ayah }) => onPick(surah, ayah)} />
        ))}
        {rows.length + jumps.length === 0 && (
          <LiveText style={[text.lead, styles.none]}>{t('qtab.search.none')}</LiveText>
        )}
        <View style={{ minHeight: rows.length * rowHeight }}>
          {drawn.map((row) => (
            <View key={row.number} style={{ height: rowHeight }}>
              <SurahRow
                withJuz={kind === 'tablet'}
                row={row}
                large={large}
                current={row.number === current}
                onPress={pick}
              />
            </View>
          ))}
        </View>
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create({
  all: { flex: 1, minHeight: 0 },
  search: { paddingBottom: 10 },
  spans: { flexGrow: 0, flexShrink: 0, marginBottom: 6 },
  chips: { gap: 7 },
  chip: {
    minHeight: 44,
    justifyContent: 'center',
    paddingHorizontal: 12,
    borderWidth: 1,
    borderRadius: 22,
    borderColor: color.glassEdge,
  },
  list: { flex: 1 },
  none: { textAlign: 'center', paddingVertical: 20 },
});
