import { defaultSettings, type Settings } from '@/core/document/document';
import { log } from '@/core/document/log';
import { SETTINGS_KEY } from '@/core/document/split-store';
import { readSettings, saveSettings } from '@/core/document/store';
import { withFirstReading } from '@/core/document/updaters';
import { sqliteStore } from '@/src/platform/key-value';
import { type Persisted, persisted } from './persisted';
import { t } from './texts';
import { toast } from './toast';

const stored = persisted<Settings>({
  load: () => readSettings(sqliteStore),
  text: () => sqliteStore.get(SETTINGS_KEY),
  blank: defaultSettings,
  save: (next) => {
    const saved = saveSettings(sqliteStore, next);
    if (saved) saidSo = false;
    return saved;
  },
});

/** Whether the user has heard of the failing saves; only a successful one lets it be said again. */
let saidSo = false;

/** What the user has chosen, for screens and for work without one. */
export const settings: Persisted<Settings> = {
  ...stored,
  update: (change) => stored.update((now) => withFirstReading(change(now), { t })) || refused(),
};

function refused(): false {
  log('settings-save-failed');
  if (!saidSo) toast(t('settings.saveFailed.phone'));
  saidSo = true;
  return false;
}
