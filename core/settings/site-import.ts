import type { Settings } from '@/core/document/document';
import { masjidKey, masjidMaySend } from '@/core/masjid/in-force';
import { disconnectMasjidSource } from '@/core/masjid/marks';
import { en, type TextKey } from '@/core/text/en';
import { forDevice, type RowsContext } from './rows';

/** Reads the timetable from a masjid's website. `apply` puts it into the then current settings. */
export type ReadMasjidSite = (
  address: string,
  settings: Settings,
) => Promise<
  | { ok: true; warnings: readonly string[]; apply: (settings: Settings) => Settings }
  | { ok: false; error: string }
>;

type Port = {
  readSite: ReadMasjidSite;
  save: (change: (settings: Settings) => Settings) => boolean;
  /** Shows the state of the import. */
  say: (text: string) => void;
};

/**
 * Follows the masjid whose address the user types, or none if they clear it. Ignores an answer that comes after they
 * typed another address or chose another masjid.
 */
export function createSiteImport({ readSite, save, say }: Port) {
  let turn = 0;
  return async (address: string, settings: Settings, context: RowsContext) => {
    const { t } = context.i18n;
    turn += 1;
    const mine = turn;
    if (!address) {
      const left = !settings.masjid.source || save(disconnectMasjidSource);
      return say(left ? '' : t('settingsR3.saveFailed'));
    }
    if (!masjidMaySend(settings)) return say(t('settings.masjid.link.held'));
    say(
      t('settings.masjid.link.looking', { host: address.replace(/^https?:\/\//i, '').replace(/\/.*/, '') }),
    );

    const answer = await readSite(address, settings).catch(() => ({ ok: false as const, error: 'network' }));
    if (mine !== turn) return;
    if (!answer.ok) return say(errorText(answer.error, context));
    let imported: Settings | null = null;
    const saved = save((now) => {
      if (followedMasjid(now) !== followedMasjid(settings)) return now;
      imported = answer.apply(now);
      return imported;
    });
    if (!saved) say(t('settingsR3.saveFailed'));
    else say(imported ? doneText(address, imported, answer.warnings, context) : '');
  };
}

/** Identifies the followed masjid. "" if only its name is known, which the user may type while they wait. */
function followedMasjid(settings: Settings): string {
  const key = masjidKey(settings.masjid, settings.friday);
  return key.startsWith('name:') ? '' : key;
}

function errorText(error: string, context: RowsContext): string {
  if (error === 'bad-url') return context.i18n.t('settings.masjid.link.badUrl');
  const key = `settings.masjid.link.error.${error}`;
  return context.i18n.t(
    forDevice(context, (key in en ? key : 'settings.masjid.link.error.network') as TextKey),
  );
}

function doneText(
  address: string,
  { masjid, friday }: Settings,
  warnings: readonly string[],
  { i18n }: RowsContext,
): string {
  const { t, number } = i18n;
  const iqamahs = Object.values(masjid.iqamah).filter(({ mode }) => mode !== 'off').length;
  const values = {
    name: masjid.source?.name || address,
    iqamah: t('settings.masjid.link.count.iqamah', { count: number(iqamahs) }),
    jumuah: t('settings.masjid.link.count.jumuah', { count: number(friday.sessions.length) }),
  };
  return warnings.length > 0
    ? t('settings.masjid.link.doneWarn', { ...values, warnings: warnings.join(', ') })
    : t('settings.masjid.link.done', values);
}
