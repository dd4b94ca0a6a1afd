import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Text } from '@/src/platform/text';
import { useI18n } from '@/src/ui/i18n';
import { Icon } from '@/src/ui/icons/Icon';
import { Tap } from '@/src/ui/Tap';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';

export const STACK_HEADER_HEIGHT = 44;
export const STACK_TITLE_TEXT_SCALE = 1.4;

type Props = {
  options: {
    title?: unknown;
    headerRight?: (look: { tintColor: string; canGoBack: boolean }) => React.ReactNode;
  };
  /** Set if there is a screen to go back to. */
  back?: unknown;
  navigation: { goBack(): void };
};

/** Replaces the platform's header in a navigation stack. */
export function StackHeader({ options: { title, headerRight }, back, navigation }: Props) {
  const { t } = useI18n();
  const { top, left, right } = useSafeAreaInsets();
  const canGoBack = Boolean(back);
  const room = { height: top + STACK_HEADER_HEIGHT, paddingTop: top };
  return (
    <View
      testID="stack.header"
      style={[styles.bar, room, { paddingLeft: 8 + left, paddingRight: 8 + right }]}
    >
      <View style={styles.slot}>
        {canGoBack && (
          <Tap
            testID="stack.back"
            aria-label={t('reader.back')}
            hitSlop={8}
            onPress={() => navigation.goBack()}
            style={styles.back}
            pressedStyle={{ opacity: 0.6 }}
          >
            <Icon name="chevronLeft" size={24} color={color.cream} />
          </Tap>
        )}
      </View>
      <Text
        role="heading"
        numberOfLines={1}
        maxFontSizeMultiplier={STACK_TITLE_TEXT_SCALE}
        style={styles.title}
      >
        {typeof title === 'string' ? title : ''}
      </Text>
      <View style={[styles.slot, styles.end]}>{headerRight?.({ tintColor: color.cream, canGoBack })}</View>
    </View>
  );
}

export const renderStackHeader = (props: Props) => <StackHeader {...props} />;

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', alignItems: 'center', backgroundColor: color.night },
  slot: { width: 64, height: STACK_HEADER_HEIGHT, justifyContent: 'center', alignItems: 'flex-start' },
  end: { alignItems: 'flex-end' },
  back: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  title: { ...text.bar, flexShrink: 1, flexGrow: 1, textAlign: 'center' },
});
