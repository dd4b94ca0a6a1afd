import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import type { TvView } from '@/core/tv/status';
import { tvs } from '@/src/state/tvs';

/** A TV's pairing and status, kept up to date while the screen is in front. Null if the TV isn't paired. */
export function useTv(tv: string): TvView | null {
  useFocusEffect(useCallback(() => tvs.watch(tv), [tv]));
  return tvs.use((registry) => registry.view(tv));
}
