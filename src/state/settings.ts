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

/** The settings: `settings.use(selector)` in components, `settings.read()` elsewhere. */
export const settings: PersistedState<Settings> = {
  ...kept,
  update: (change) => {
    const before = kept.read();
    if (!kept.update((now) => withFirstReading(change(now), { t }))) return refused();
    if (kept.read() !== before) isFailureShown = false;
    return true;
  },
};

function refused(): false {
  log('settings-save-failed');
  if (!isFailureShown) toast(t('settings.saveFailed.phone'));
  isFailureShown = true;
  return false;
}
