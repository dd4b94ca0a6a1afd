import { useEffect } from 'react';
import { openTvs } from '@/src/state/tvs';

/** Reads the paired TVs when the app starts. */
export function TvLoader() {
  useEffect(() => void openTvs(), []);
  return null;
}
