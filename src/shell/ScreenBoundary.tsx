import { Component, type PropsWithChildren, Suspense } from 'react';
import { log } from '@/core/document/log';
import { reloadAfter } from '@/src/platform/reload';
import { useI18n } from '@/src/ui/i18n';
import { ScreenMessage } from '@/src/ui/ScreenMessage';

/**
 * Wraps each screen, whose code may still be loading. If a screen fails, the others go on, and the user can try it
 * again.
 */
export class ScreenBoundary extends Component<PropsWithChildren, { error: Error | null }> {
  state: { error: Error | null } = { error: null };

  static getDerivedStateFromError = (error: Error) => ({ error });

  componentDidCatch(error: Error) {
    log('screen-failed', error);
  }

  render() {
    const { error } = this.state;
    return error ? (
      <Failed onRetry={() => reloadAfter(error) || this.setState({ error: null })} />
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
