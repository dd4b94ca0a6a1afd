import { useEffect } from 'react';
import { log } from '@/core/document/log';
import { files } from '@/src/platform/files';
import { RECORDINGS } from './folder';

const SWEEP_AFTER_MS = 5000;

/** Deletes unfinished recordings soon after the app starts: if it was closed meanwhile, they can't be played. */
export function RecordingsSweep() {
  useEffect(() => {
    const timer = setTimeout(() => void sweep(), SWEEP_AFTER_MS);
    return () => clearTimeout(timer);
  }, []);
  return null;
}

async function sweep() {
  try {
    if (files.list(RECORDINGS).length > 0) (await import('./recordings')).recordings.look();
  } catch (error) {
    log('contrib-sweep-error', error);
  }
}
