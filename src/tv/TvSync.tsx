import { useEffect } from 'react';
import { openTvs } from '@/src/state/tvs';

/** Reads which TVs are paired. Draws nothing. */
export function TvSync() {
  useEffect(() => void openTvs(), []);
  return null;
}
