import { Component, type PropsWithChildren, Suspense } from 'react';
import { log } from '@/core/document/log';
import { useI18n } from '@/src/ui/i18n';
import { ScreenMessage } from '@/src/ui/ScreenMessage';

/**
 * Wraps each screen, whose code may still be loading. If a screen fails, the others go on, and the user can try it
 * again.
 */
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
    <ScreenMessage alert words={t('kit.screen.failed')} label={t('kit.screen.retry')} onPress={onRetry} />
  );
}
