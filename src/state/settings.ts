import type { Settings } from '@/core/document/document';
import { log } from '@/core/document/log';
import { withFirstReading } from '@/core/document/updaters';
import type { PersistedState } from './persisted-state';
import { stored } from './stored';
import { t } from './texts';
import { toast } from './toast';

const kept = stored('velmo.settings');

/** Whether the user was told that saving fails. Reset by a successful save, so that the message doesn't repeat. */
let isFailureShown = false;

type SettingsState = Omit<PersistedState<Settings>, 'update'> & {
  /** With `quiet` the caller itself tells the user that the change wasn't saved. */
  update: (change: (now: Settings) => Settings, options?: { quiet?: boolean }) => boolean;
};

/** The settings: `settings.use(selector)` in components, `settings.read()` elsewhere. */
export const settings: SettingsState = {
  ...kept,
  update: (change, { quiet = false } = {}) => {
    const before = kept.read();
    if (!kept.update((now) => withFirstReading(change(now), { t }))) return refused(quiet);
    if (kept.read() !== before) isFailureShown = false;
    return true;
  },
};

function refused(quiet: boolean): false {
  log('settings-save-failed');
  if (quiet) return false;
  if (!isFailureShown) toast(t('settings.saveFailed.phone'));
  isFailureShown = true;
  return false;
}
