import { memo, useDeferredValue, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { MushafPageView } from '@/core/quran/page-view';
import { juzOf } from '@/core/quran/units';
import { PAGE_FONT_SAY_MS, PAGE_FONT_WAIT_MS, pageFace } from '@/core/reader/page-face';
import { pageFontFamily } from '@/core/reader/page-font-files';
import { FRAME, type PageBox } from '@/core/reader/page-room';
import { inertProps } from '@/src/platform/inert';
import { Text } from '@/src/platform/text';
import { JuzName, SurahName } from '@/src/quran/Names';
import { Ribbon } from '@/src/quran/Paper';
import { useI18n } from '@/src/ui/i18n';
import { LiveText } from '@/src/ui/LiveRegion';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';
import { usePageFont } from '../page-fonts';
import { FlowingText } from './FlowingText';
import { Illumination } from './Illumination';
import type { PageHandlers, PageMarks } from './marks';
import { PrintedText } from './PrintedText';
import type { PageTable } from './use-page-table';

type Props = {
  view: MushafPageView;
  box: PageBox;
  /** The lines of the printed pages, or null if they can't be loaded. */
  table: PageTable | null;
  tajweed: boolean;
  tablet: boolean;
  half: boolean;
  /** On the screen, not prepared beside it. */
  inView: boolean;
  zoomed: boolean;
  saved: boolean;
  /** The colours of the readings whose place is on this page. */
  ribbons: readonly string[];
  marks: PageMarks;
  handlers: PageHandlers;
};

/** A page of the mushaf in its frame. */
export const MushafPage = memo((props: Props) => {
  const { view, box, table, tajweed, tablet, half, inView, zoomed, saved, ribbons, marks, handlers } = props;
  const { t } = useI18n();
  const { page, first } = view;
  const printed = table?.pages[page - 1];
  const inkName = tajweed ? 'tajweed' : 'plain';
  const pageFont = usePageFont(page, inkName, printed !== undefined);
  const coming = printed !== undefined && pageFont === 'loading';
  const says = useAfter(PAGE_FONT_SAY_MS, coming);
  // Once the text flows, it does so as long as the page is shown: it must not change under the user's eyes.
  const [flows, setFlows] = useState(false);
  const late = useAfter(PAGE_FONT_WAIT_MS, coming && inView);
  if (late && !flows) setFlows(true);
  if (!inView && flows) setFlows(false);
  // Deferred, so that a font that loads during a page turn doesn't slow the turn down.
  const face = useDeferredValue(
    pageFace({ isPrinted: printed !== undefined, font: pageFont, waited: flows, says }),
  );

  const size = tablet ? SIZES.tablet : SIZES.phone;
  const { left, right, headTop, headHeight, frameTop, frameBottom, padX, padY, stars } = box;
  const frameWidth = box.width - left - right;
  const slim = Math.min(1, frameWidth / ROOMY);
  const inner = { paddingHorizontal: padX, paddingVertical: padY };
  return (
    <View
      testID={`page.${page}`}
      role="group"
      aria-label={view.label}
      {...inertProps(!inView)}
      style={styles.page}
    >
      <View
        testID="reader.page.head"
        style={[styles.head, { left, right, top: headTop, height: headHeight }, zoomed && styles.unseen]}
      >
        <JuzName juz={juzOf(first.surah, first.ayah)} label={view.juz} style={[styles.side, size.juz]} />
        <Text testID="reader.page.number" allowFontScaling={false} style={[styles.number, size.number]}>
          {view.numberText}
        </Text>
        <SurahName surah={first.surah} word style={[styles.side, styles.surah, size.surah]} />
      </View>
      <View style={[styles.frame, { left, right, top: frameTop, height: frameBottom - frameTop }]}>
        <View testID="reader.page.frame" style={[styles.inner, inner]}>
          {stars > 0 && (
            <Illumination
              width={box.text.width + 2 * padX}
              height={box.text.height + 2 * padY}
              size={stars}
            />
          )}
          {face === 'printed' && printed && table && (
            <PrintedText
              printed={printed}
              uneven={table.unevenAyahs}
              family={pageFontFamily(page, inkName)}
              view={view}
              width={box.text.width}
              height={box.text.height}
              marks={marks}
              handlers={handlers}
            />
          )}
          {face === 'flowing' && <FlowingText {...{ view, box, tajweed, tablet, half, marks, handlers }} />}
          {face === 'waiting' && (
            <LiveText style={[text.help, styles.waiting]}>{t('reader.r2.page.loading')}</LiveText>
          )}
        </View>
      </View>
      <View aria-hidden style={[styles.ribbons, { left: left + RIBBONS_AT * frameWidth, gap: 5 * slim }]}>
        {saved && <Ribbon width={18 * slim} height={headTop + 26} fill={color.gold} />}
        {ribbons.map((fill) => (
          <Ribbon key={fill} width={12 * slim} height={headTop + 18} fill={fill} />
        ))}
      </View>
    </View>
  );
});

/** Between the name of the juz and the page number, as a share of the frame's width. */
const RIBBONS_AT = 0.28;
/** The ribbons are slimmer on a frame that is narrower than this. */
const ROOMY = 340;

/** True once `running` has been true for `ms`. */
function useAfter(ms: number, running: boolean): boolean {
  const [over, setOver] = useState(false);
  useEffect(() => {
    if (!running) return setOver(false);
    const timer = setTimeout(() => setOver(true), ms);
    return () => clearTimeout(timer);
  }, [ms, running]);
  return over && running;
}

const SIZES = {
  phone: {
    juz: { fontSize: 18, lineHeight: 26 },
    number: { fontSize: 17, lineHeight: 26 },
    surah: { fontSize: 21, lineHeight: 27 },
  },
  tablet: {
    juz: { fontSize: 22.8, lineHeight: 30 },
    number: { fontSize: 21, lineHeight: 30 },
    surah: { fontSize: 26, lineHeight: 34 },
  },
};

const styles = StyleSheet.create({
  page: { ...StyleSheet.absoluteFill },
  head: {
    position: 'absolute',
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 6,
  },
  unseen: { opacity: 0 },
  side: { flex: 1 },
  surah: { textAlign: 'right' },
  number: { ...text.figure, color: color.gold },
  frame: {
    position: 'absolute',
    padding: FRAME - 2,
    borderWidth: 1,
    borderColor: color.goldLine,
    borderRadius: 5,
  },
  inner: { flex: 1, borderWidth: 1, borderColor: 'rgba(201, 169, 110, 0.4)', borderRadius: 2 },
  waiting: { alignSelf: 'center', marginVertical: 'auto', paddingHorizontal: 12, textAlign: 'center' },
  ribbons: { position: 'absolute', top: 0, flexDirection: 'row', pointerEvents: 'none' },
});
