import { useEffect, useMemo, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { PAGE_COUNT } from '@/core/quran/units';
import { clampPage, oftenOpened, pageSideView } from '@/core/quran-tab/page-side';
import type { ReaderPlace } from '@/core/reader/params';
import { Text } from '@/src/platform/text';
import { Button } from '@/src/ui/controls/Button';
import { Slider } from '@/src/ui/controls/Slider';
import { StepButton } from '@/src/ui/controls/StepButton';
import { useI18n } from '@/src/ui/i18n';
import { Icon } from '@/src/ui/icons/Icon';
import { LiveText } from '@/src/ui/LiveRegion';
import { ShelfHeading } from '@/src/ui/ShelfHeading';
import { Tap } from '@/src/ui/Tap';
import { text } from '@/src/ui/text-styles';
import { color, font, tabular } from '@/src/ui/theme';
import { tabStyles } from './styles';

type Props = { page: number; onPage: (page: number) => void; onOpen: (place: ReaderPlace) => void };

/** Opens a page of the mushaf: by its number, or one that is often read. */
export function PageSide({ page, onPage, onOpen }: Props) {
  const i18n = useI18n();
  const { t, number } = i18n;
  const view = useMemo(() => pageSideView(page, i18n), [page, i18n]);
  const often = useMemo(() => oftenOpened(i18n), [i18n]);

  // While a button is held, the next step may come before the new page is rendered.
  const latest = useRef(page);
  useEffect(() => {
    latest.current = page;
  });
  const step = (by: number) => {
    const next = clampPage(latest.current + by);
    if (next === latest.current) return false;
    latest.current = next;
    onPage(next);
  };
  const button = (way: 1 | -1) => (
    <StepButton
      long
      aria-label={t(way > 0 ? 'qtab.page.later' : 'qtab.page.earlier')}
      disabled={view.page === (way > 0 ? PAGE_COUNT : 1)}
      onStep={(stride) => step(way * stride)}
      style={styles.step}
      pressedStyle={tabStyles.pressed}
    >
      <Icon name={way > 0 ? 'plus' : 'minus'} size={24} color={color.aqua} />
    </StepButton>
  );
  return (
    <View style={styles.side}>
      <View style={[tabStyles.card, styles.card]}>
        <Text style={text.label}>{view.kicker}</Text>
        <View style={styles.steps}>
          {button(-1)}
          <LiveText
            testID="quran.page"
            numberOfLines={1}
            maxFontSizeMultiplier={1.2}
            aria-label={view.valueText}
            style={styles.page}
          >
            {view.pageText}
          </LiveText>
          {button(1)}
        </View>
        <Text style={[text.name, styles.centred]}>{view.on}</Text>
        <Text style={text.help}>{view.juzLine}</Text>
        <View style={styles.slider}>
          <Slider
            rtl
            tone="gold"
            label={t('qtab.page.label')}
            value={view.page}
            min={1}
            max={PAGE_COUNT}
            valueText={view.valueText}
            onChange={onPage}
          />
          <View style={styles.ends}>
            <Text style={[text.fine, tabular]}>{number(PAGE_COUNT)}</Text>
            <Text style={[text.fine, tabular]}>{number(1)}</Text>
          </View>
        </View>
        <Button icon="book" label={view.open} onPress={() => onOpen(view)} />
      </View>
      <ShelfHeading style={styles.heading}>{t('qtab.page.often')}</ShelfHeading>
      <View style={styles.often}>
        {often.map(({ key, surah, ayah, label, pageText }) => (
          <Tap
            key={key}
            aria-label={t('qtab.often.chip', { name: label, page: pageText })}
            onPress={() => onOpen({ surah, ayah })}
            style={[tabStyles.card, styles.chip]}
            pressedStyle={tabStyles.pressed}
          >
            <Text style={text.chip}>{label}</Text>
            <Text style={[text.fine, tabular]}>{pageText}</Text>
          </Tap>
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  side: { width: '100%', maxWidth: 560, alignSelf: 'center', paddingTop: 14 },
  card: { alignItems: 'center', gap: 8, padding: 20 },
  steps: { width: '100%', flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  step: {
    width: 56,
    height: 56,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderRadius: 28,
    borderColor: color.glassEdge,
    backgroundColor: color.glassHighlight,
  },
  page: { ...tabular, fontFamily: font.numeral, fontSize: 68, lineHeight: 80, color: color.cream },
  centred: { textAlign: 'center' },
  slider: { alignSelf: 'stretch', marginVertical: 6 },
  ends: { flexDirection: 'row', justifyContent: 'space-between' },
  heading: { marginTop: 26, marginBottom: 12 },
  often: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  chip: {
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 16,
    borderRadius: 22,
  },
});
