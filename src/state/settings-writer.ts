import type { Settings } from '@/core/document/document';
import type { Keeper } from '@/core/document/keeper';
import type { I18n } from '@/core/text/i18n';

/** The settings of the running app, for code that works without a screen. */
export type SettingsWriter = Pick<Keeper<Settings>, 'read' | 'update'> & { i18n: I18n };

let live: SettingsWriter | null = null;

export function registerSettingsWriter(writer: SettingsWriter) {
  live = writer;
  return () => {
    if (live === writer) live = null;
  };
}

/** Null while no screen runs: the caller then reads and writes the store itself. */
export const liveSettingsWriter = (): SettingsWriter | null => live;
