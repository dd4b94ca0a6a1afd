import type { Settings } from '@/core/document/document';
import { log } from '@/core/document/log';
import { withFirstReading } from '@/core/document/updaters';
import type { Persisted } from './persisted';
import { stored } from './stored';
import { t } from './texts';
import { toast } from './toast';

const kept = stored('velmo.settings');

/** Whether the user has heard of the failing saves; only a successful one lets it be said again. */
let saidSo = false;

/** What the user has chosen, for screens and for work without one. */
export const settings: Persisted<Settings> = {
  ...kept,
  update: (change) => {
    const before = kept.read();
    if (!kept.update((now) => withFirstReading(change(now), { t }))) return refused();
    if (kept.read() !== before) saidSo = false;
    return true;
  },
};

function refused(): false {
  log('settings-save-failed');
  if (!saidSo) toast(t('settings.saveFailed.phone'));
  saidSo = true;
  return false;
}
