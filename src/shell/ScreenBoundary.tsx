import { Component, type PropsWithChildren, Suspense } from 'react';
import { StyleSheet, View } from 'react-native';
import { log } from '@/core/document/log';
import { Text } from '@/src/platform/text';
import { Button } from '@/src/ui/controls/Button';
import { useI18n } from '@/src/ui/i18n';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';

/** Around each screen, whose code may still be on its way. One that breaks leaves the others alone, and can be tried once more. */
export class ScreenBoundary extends Component<PropsWithChildren, { failed: boolean }> {
  state = { failed: false };

  static getDerivedStateFromError = () => ({ failed: true });

  componentDidCatch(error: Error) {
    log('screen-failed', error);
  }

  render() {
    return this.state.failed ? (
      <Failed onRetry={() => this.setState({ failed: false })} />
    ) : (
      <Suspense>{this.props.children}</Suspense>
    );
  }
}

function Failed({ onRetry }: { onRetry: () => void }) {
  const { t } = useI18n();
  return (
    <View role="alert" style={styles.screen}>
      <Text style={[text.lead, styles.words]}>{t('kit.screen.failed')}</Text>
      <Button label={t('kit.screen.retry')} onPress={onRetry} style={styles.button} />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 20,
    padding: 24,
    backgroundColor: color.night,
  },
  words: { textAlign: 'center' },
  button: { alignSelf: 'center', minWidth: 200 },
});
