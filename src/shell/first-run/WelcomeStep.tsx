import { useIsFocused } from 'expo-router';
import { useRef } from 'react';
import { Image, ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { welcomeView } from '@/core/home/welcome';
import { EDGE_FADE } from '@/src/platform/fade-length';
import { fadingEdgeProps } from '@/src/platform/fading-edges';
import { useScreenAnnouncement } from '@/src/platform/screen-announcement';
import { Text } from '@/src/platform/text';
import { MUSHAF_FONT, useQuranFonts } from '@/src/quran/fonts';
import { Scene } from '@/src/stage/Scene';
import { BalancedText } from '@/src/ui/BalancedText';
import { Button } from '@/src/ui/controls/Button';
import { useI18n } from '@/src/ui/i18n';
import { useLayout, useSides } from '@/src/ui/layout';
import { COMPACT_HEIGHT, GUTTER, PAGE_WIDTH } from '@/src/ui/page';
import { text } from '@/src/ui/text-styles';
import { color, font } from '@/src/ui/theme';

const PROMISES = ['firstRun.welcome.adhan', 'firstRun.welcome.quran', 'firstRun.welcome.masjid'] as const;

export function WelcomeStep({ onBegin }: { onBegin: () => void }) {
  const { t } = useI18n();
  const { top, bottom } = useSafeAreaInsets();
  const { column } = useSides();
  const { compact, height } = useLayout();
  const low = compact || height < COMPACT_HEIGHT;
  const place = useRef<View>(null);
  useScreenAnnouncement(place, useIsFocused(), '');
  const sides = { paddingLeft: column.left + GUTTER, paddingRight: column.right + GUTTER };
  return (
    <View ref={place} testID="firstRun.welcome" style={styles.step}>
      <Scene dim />
      <ScrollView
        testID="firstRun.welcome.scroll"
        {...fadingEdgeProps('end')}
        contentContainerStyle={[
          styles.page,
          styles.words,
          sides,
          { paddingTop: top + (compact ? 16 : low ? 24 : 48) },
        ]}
      >
        <Image
          source={require('../../assets/app/velmo-mark.png')}
          aria-hidden
          style={low ? styles.smallMark : styles.mark}
        />
        <Text role="heading" style={[styles.word, low && { marginTop: 6 }]}>
          VELMO
        </Text>
        <Text style={[text.cardTitle, styles.tagline]}>{t('welcome.tagline')}</Text>
        {!compact && <Verse low={low} />}
        <View style={[styles.promises, low && styles.closer, compact && { marginTop: 14, gap: 4 }]}>
          {PROMISES.map((key) => (
            <BalancedText key={key} style={[low && !compact ? text.body : text.lead, styles.promise]}>
              {t(key)}
            </BalancedText>
          ))}
        </View>
      </ScrollView>
      <View style={[styles.page, styles.foot, sides, { paddingBottom: bottom + (low ? 12 : 32) }]}>
        <Button label={t('firstRun.welcome.begin')} onPress={onBegin} testID="firstRun.begin" />
        <Text style={[text.body, styles.note]}>{t('firstRun.welcome.note')}</Text>
      </View>
    </View>
  );
}

function Verse({ low }: { low: boolean }) {
  const { arabic, meaning, reference } = welcomeView(useI18n());
  const ready = useQuranFonts();
  return (
    <View
      accessible
      role="group"
      aria-label={`${meaning}. ${reference}`}
      style={[styles.verse, low && { marginTop: 22 }]}
    >
      <Text aria-hidden style={[styles.arabic, !ready && { opacity: 0 }]}>
        {arabic}
      </Text>
      <Text aria-hidden style={[text.lead, { color: color.cream }]}>
        {meaning}
      </Text>
      <Text aria-hidden style={text.detail}>
        {reference}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  step: { flex: 1 },
  page: { width: '100%', maxWidth: PAGE_WIDTH, alignSelf: 'center', alignItems: 'center' },
  words: { paddingBottom: EDGE_FADE },
  foot: { gap: 12 },
  mark: { width: 72, height: 72 },
  smallMark: { width: 48, height: 48 },
  word: {
    marginTop: 18,
    // The letter spacing also follows the last letter, so the word would stand off the middle.
    marginRight: -9,
    fontFamily: font.word,
    fontSize: 30,
    lineHeight: 38,
    letterSpacing: 9,
    color: color.cream,
  },
  tagline: { marginTop: 6, color: color.gold, textAlign: 'center' },
  verse: { marginTop: 28, alignItems: 'center' },
  arabic: {
    fontFamily: MUSHAF_FONT,
    fontSize: 30,
    lineHeight: 52,
    writingDirection: 'rtl',
    color: color.cream,
  },
  promises: { marginTop: 40, gap: 14 },
  closer: { marginTop: 28, gap: 10 },
  promise: { color: color.cream },
  note: { textAlign: 'center' },
});
