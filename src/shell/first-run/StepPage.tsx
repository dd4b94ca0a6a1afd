import { useIsFocused } from 'expo-router';
import { type ReactNode, useRef } from 'react';
import { Pressable, ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { EDGE_FADE } from '@/src/platform/fade-length';
import { fadingEdgeProps } from '@/src/platform/fading-edges';
import { useScreenAnnouncement } from '@/src/platform/screen-announcement';
import { Text } from '@/src/platform/text';
import { useI18n } from '@/src/ui/i18n';
import { Icon } from '@/src/ui/icons/Icon';
import { LiveText } from '@/src/ui/LiveRegion';
import { useSides } from '@/src/ui/layout';
import { GUTTER, PAGE_WIDTH } from '@/src/ui/page';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';

type BarProps = { title: string; onBack?: () => void };

export function StepBar({ title, onBack }: BarProps) {
  const { t } = useI18n();
  const { top } = useSafeAreaInsets();
  const { left, right } = useSides().at(0);
  const place = useRef<View>(null);
  useScreenAnnouncement(place, useIsFocused(), title);
  return (
    <View ref={place} style={[styles.bar, { paddingTop: top + 6, marginLeft: left, marginRight: right }]}>
      {onBack ? (
        <Pressable
          role="button"
          aria-label={t('firstRun.back')}
          hitSlop={10}
          onPress={onBack}
          style={({ pressed }) => [styles.end, pressed && { opacity: 0.6 }]}
        >
          <Icon name="chevronLeft" size={26} color={color.cream} />
        </Pressable>
      ) : (
        <View style={styles.end} />
      )}
      <Text role="heading" style={[text.bar, styles.title]}>
        {title}
      </Text>
      <View style={styles.end} />
    </View>
  );
}

/** Says that a choice couldn't be saved. */
export function NotSaved() {
  const { t } = useI18n();
  return (
    <LiveText alert testID="firstRun.notSaved" style={styles.refused}>
      {t('settingsR3.saveFailed')}
    </LiveText>
  );
}

/** A step with content that scrolls, over buttons that stay. */
export function StepPage({ testID, foot, children, ...bar }: BarProps & Page) {
  const { bottom } = useSafeAreaInsets();
  const { column } = useSides();
  const page = [styles.page, { paddingLeft: column.left + GUTTER, paddingRight: column.right + GUTTER }];
  return (
    <View testID={testID} style={styles.step}>
      <StepBar {...bar} />
      <ScrollView {...fadingEdgeProps('both')} contentContainerStyle={[page, styles.content]}>
        {children}
      </ScrollView>
      <View style={[page, { paddingBottom: bottom + 14 }]}>{foot}</View>
    </View>
  );
}

type Page = { testID: string; foot: ReactNode; children: ReactNode };

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', alignItems: 'center', paddingBottom: 6, paddingHorizontal: 4 },
  end: { width: 48, height: 48, alignItems: 'center', justifyContent: 'center' },
  title: { flex: 1, textAlign: 'center' },
  refused: { ...text.body, marginHorizontal: GUTTER, color: color.error, textAlign: 'center' },
  step: { flex: 1 },
  page: { width: '100%', maxWidth: PAGE_WIDTH, alignSelf: 'center' },
  content: { gap: 18, paddingVertical: EDGE_FADE },
});
