import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import type { I18n } from '@/core/text/i18n';
import type { SendResult } from '@/core/tv/lan-link';
import { sendErrorKey } from '@/core/tv/messages';
import type { TvView } from '@/core/tv/status';
import { tvs } from '@/src/state/tvs';

/** What is known of a TV, kept fresh while the screen is in front. Null when it isn't paired. */
export function useTv(tv: string): TvView | null {
  useFocusEffect(useCallback(() => tvs.watch(tv), [tv]));
  return tvs.use((known) => known.view(tv));
}

/** What became of something that was sent, in words. */
export function outcomeText(result: SendResult, { t }: I18n, waits = false): string {
  if (!result.ok) return t(sendErrorKey(result.error));
  if (result.via === 'lan') return t('tvs.sent.lan');
  return t(waits ? 'tvs.sent.waits' : 'tvs.sent.mailbox');
}
