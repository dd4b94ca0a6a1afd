import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import type { TvView } from '@/core/tv/status';
import { tvs } from '@/src/state/tvs';

/** A TV's pairing and status, kept up to date while the screen is in front. Null if the TV isn't paired. */
export function useTv(tv: string): TvView | null {
  // When the app opens on this screen, the paired TVs are still loading.
  const isPaired = tvs.use((registry) => registry.pairingOf(tv) !== null);
  useFocusEffect(useCallback(() => (isPaired ? tvs.watch(tv) : undefined), [tv, isPaired]));
  return tvs.use((registry) => registry.view(tv));
}
