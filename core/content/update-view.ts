import type { I18n } from '@/core/text/i18n';
import type { UpdateState } from './updates';

/** Texts and action for the row of a new version. Null if there is none. */
export function updateLines({ status, release, received, error }: UpdateState, { t, bytes }: I18n) {
  if (!release) return null;
  const { version } = release;
  const size = bytes(release.bytes);
  switch (status) {
    case 'available':
      return { title: t('update.available', { version }), detail: t('update.available.detail', { size }) };
    case 'downloading':
      return {
        title: t('update.downloading', { version }),
        detail: t('update.downloading.detail', { received: bytes(received), size }),
      };
    case 'ready':
      return { title: t('update.ready', { version }), detail: t('update.ready.detail') };
    case 'installing':
      return { title: t('update.ready', { version }), detail: t('update.installing') };
    case 'error': {
      const key =
        error === 'signer' || error === 'verify' ? (`update.failed.${error}` as const) : 'update.failed';
      return { title: t(key), detail: t(`${key}.detail`) };
    }
    default:
      return null;
  }
}

/** One line for the settings, even without a new version. `version` is the installed one. */
export function updateValue(update: UpdateState, version: string, i18n: I18n): string {
  const lines = updateLines(update, i18n);
  if (lines) return lines.title;
  const { status } = update;
  const known = status === 'checking' || status === 'upToDate' || status === 'offline';
  return i18n.t(known ? `update.${status}` : 'update.notChecked', { version });
}
