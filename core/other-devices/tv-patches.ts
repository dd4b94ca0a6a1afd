import type { Settings } from '@/core/document/document';
import { isRecord } from '@/core/json';
import { settingsAfterPatch } from '@/core/tv/patches';
import { settingsRevision } from '@/core/tv/seal';

// Applies the changes of its settings that a phone sends to a TV.

export const patchIsStale = (settings: Settings, { base }: { base?: unknown }) =>
  base !== settingsRevision(settings);

type Patched = { ok: true; settings: Settings } | { ok: false; error: 'stale' | 'invalid' };

/** Applies a patch on the TV. The TV can't be set up this way, only on its own screen. */
export function applyPatch(now: Settings, patch: { base?: unknown; settings?: unknown }): Patched {
  if (patchIsStale(now, patch)) return { ok: false, error: 'stale' };
  if (!isRecord(patch.settings)) return { ok: false, error: 'invalid' };
  return { ok: true, settings: settingsAfterPatch(now, patch.settings) };
}
