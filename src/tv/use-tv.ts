import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import type { TvView } from '@/core/tv/status';
import { tvs } from '@/src/state/tvs';

/** What is known of a TV, kept fresh while the screen is in front. Null when it isn't paired. */
export function useTv(tv: string): TvView | null {
  useFocusEffect(useCallback(() => tvs.watch(tv), [tv]));
  return tvs.use((known) => known.view(tv));
}
