import { useEffect, useState } from 'react';
import { Pressable, ScrollView, StyleSheet, View } from 'react-native';
import Animated, { Easing, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { scheduleOnRN } from 'react-native-worklets';
import { groupKey, PRINTED_KEY, type TajweedKeyRow } from '@/core/reader/tajweed-key';
import { Modal } from '@/src/platform/modal';
import { Text } from '@/src/platform/text';
import { ink, TAJWEED_COLORS } from '@/src/quran/inks';
import { fadeStyle } from '@/src/ui/fade-style';
import { useI18n } from '@/src/ui/i18n';
import { text } from '@/src/ui/text-styles';
import { panel } from '@/src/ui/theme';
import { usePageFontReady } from '../page-fonts';
import { BARS_FADE_MS } from '../ReaderBar';

const GROUPS = groupKey(TAJWEED_COLORS);

/** The printed pages have colours of their own. */
export const tajweedKey = (printed: boolean): readonly TajweedKeyRow[] => (printed ? PRINTED_KEY : GROUPS);

type Props = {
  /** The page that is shown, or 0 verse by verse. */
  page: number;
  /** Shown with the reader's bars. An open card closes when they hide. */
  shown: boolean;
  reducedMotion: boolean;
};

const CARD = 276;
const AWAY = -288;
const MS = 220;

/** The colours of the tajweed text at the left edge. A press shows what they mean. */
export function TajweedRail({ page, shown, reducedMotion }: Props) {
  const { t } = useI18n();
  const { left } = useSafeAreaInsets();
  const [open, setOpen] = useState(false);
  const [standing, setStanding] = useState(false);
  const slid = useSharedValue(0);
  const printed = usePageFontReady(page, 'tajweed');
  const rows = tajweedKey(page > 0 && printed);
  if (!shown && open) setOpen(false);
  if (open && !standing) setStanding(true);

  useEffect(() => {
    const timing = { duration: reducedMotion ? 0 : MS, easing: Easing.out(Easing.cubic) };
    slid.value = withTiming(open ? 1 : 0, timing, (finished) => {
      'worklet';
      if (finished && !open) scheduleOnRN(setStanding, false);
    });
  }, [open, reducedMotion, slid]);
  const slide = useAnimatedStyle(() => ({
    opacity: slid.value,
    transform: [{ translateX: (1 - slid.value) * AWAY }],
  }));
  const close = () => setOpen(false);

  if (!standing)
    return (
      <View style={[styles.edge, { left }, fadeStyle(shown, reducedMotion ? 0 : BARS_FADE_MS)]}>
        <Pressable
          testID="reader.rail"
          role="button"
          aria-label={t('reader.rail.label')}
          disabled={!shown}
          hitSlop={{ top: 12, bottom: 12, right: 10 }}
          onPress={() => setOpen(true)}
          style={styles.rail}
        >
          {rows.map(({ ink: dot }) => (
            <View key={dot} style={[styles.dot, { backgroundColor: dot }]} />
          ))}
        </Pressable>
      </View>
    );
  return (
    <Modal label={t('reader.rail.title')} onBack={close}>
      <Pressable
        role="button"
        aria-label={t('reader.rail.close')}
        onPress={close}
        style={StyleSheet.absoluteFill}
      />
      <View style={[styles.edge, { left: left + 8 }]}>
        <Animated.View testID="reader.rail.card" style={[styles.card, slide]}>
          <ScrollView contentContainerStyle={styles.rows}>
            <Text role="heading" style={text.label}>
              {t('reader.rail.title')}
            </Text>
            {rows.map(({ ink: dot, name, say }) => (
              <View key={dot} style={styles.row}>
                <View style={[styles.sample, { backgroundColor: dot }]} />
                <View style={styles.words}>
                  <Text style={text.chip}>{t(name)}</Text>
                  <Text style={text.fine}>{t(say)}</Text>
                </View>
              </View>
            ))}
            <Text style={[text.label, styles.hint]}>{t('reader.rail.hint')}</Text>
          </ScrollView>
        </Animated.View>
      </View>
    </Modal>
  );
}

const styles = StyleSheet.create({
  edge: { position: 'absolute', top: 0, bottom: 0, justifyContent: 'center', pointerEvents: 'box-none' },
  rail: { width: 24, gap: 7, paddingVertical: 12, paddingLeft: 7 },
  dot: { width: 5, height: 5, borderRadius: 3, opacity: 0.9 },
  card: { ...panel, width: CARD, maxHeight: '94%', borderRadius: 20, backgroundColor: ink.barSolid },
  rows: { gap: 10, padding: 16 },
  row: { flexDirection: 'row', gap: 12 },
  sample: { width: 10, height: 10, borderRadius: 5, marginTop: 5 },
  words: { flex: 1, gap: 1 },
  hint: { textAlign: 'center', marginTop: 4 },
});
