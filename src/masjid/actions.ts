import { useState } from 'react';
import type { Settings } from '@/core/document/document';
import { log } from '@/core/document/log';
import type { DirectoryMasjid } from '@/core/masjid/directory';
import {
  directoryChoice,
  type MasjidRead,
  withDefaultRead,
  withDirectoryToday,
  withLinkedDefault,
  withTodayRead,
} from '@/core/masjid/follow';
import { masjidKey, masjidMaySend } from '@/core/masjid/in-force';
import {
  type MasjidAddDraft,
  masjidUndo,
  withAddedMasjid,
  withDirectoryDefault,
  withNoMasjid,
} from '@/core/masjid/saved';
import { readFailedText } from '@/core/masjid/source-line';
import { normalizeMasjidUrl } from '@/core/masjid/web-address';
import { masjidSite } from '@/core/masjid/your-masjids';
import { settings } from '@/src/state/settings';
import { useI18n } from '@/src/ui/i18n';
import { masjidOfWebsite } from './directory';
import { type ReadResult, readListed, readSite } from './lookup';
import { dropDraftPhoto, dropPhotos, holdPhoto } from './photo';
import { sendAdded } from './submissions';

type Change = (now: Settings) => Settings;

/** Actions that follow a masjid and then read its times. Each returns false if it couldn't be saved. */
export function useMasjidActions() {
  const i18n = useI18n();
  const [busy, setBusy] = useState(false);
  const [status, setStatus] = useState('');

  const reading = async (read: Promise<ReadResult>, take: (read: MasjidRead) => Change, done = '') => {
    setBusy(true);
    setStatus(i18n.t('masjid.reading'));
    const result = await read;
    setBusy(false);
    if ('error' in result) return setStatus(readFailedText(result.error, i18n));
    setStatus(settings.update(take(result.read)) ? done : '');
  };

  return {
    busy,
    status,

    /** Follows a masjid of the directory until the end of the day. */
    followToday: (entry: DirectoryMasjid): boolean => {
      if (!settings.update((now) => withDirectoryToday(now, entry, new Date()))) return false;
      log('masjid-today', { id: entry.id, name: entry.name });
      if (entry.website) {
        void reading(readListed(entry, settings.read()), (read) => (now) => withTodayRead(now, entry, read));
      }
      return true;
    },

    /** Makes a masjid of the directory the user's own. */
    makeDefault: (entry: DirectoryMasjid): boolean => {
      if (!settings.update((now) => withDirectoryDefault(now, directoryChoice(entry), new Date())))
        return false;
      dropPhotos();
      log('masjid-default', { id: entry.id, name: entry.name });
      if (entry.website) {
        void reading(
          readListed(entry, settings.read()),
          (read) => (now) => withDefaultRead(now, `id:${entry.id}`, read, new Date()),
        );
      }
      return true;
    },

    /** Reads the site of the user's own masjid; nothing happens for a private one. */
    readDefault: () => {
      const now = settings.read();
      const url = masjidSite(now.masjid);
      if (!url || !masjidMaySend(now)) return;
      const key = masjidKey(now.masjid, now.friday);
      void reading(
        readSite(url, now),
        (read) => (later) => withDefaultRead(later, key, read, new Date()),
        now.masjid.added && i18n.t('masjidAdd.link.read'),
      );
    },
  };
}

export const clearToday = () => settings.update((now) => ({ ...now, masjidToday: null }));

/** Stops following the user's own masjid. Returns how to undo that, or null if it couldn't be saved. */
export function leaveMasjid(): (() => boolean) | null {
  const undo = masjidUndo(settings.read());
  if (!settings.update((now) => withNoMasjid(now, new Date()))) return null;
  dropPhotos();
  log('masjid-none');
  return () => {
    log('masjid-none-undone');
    return settings.update(undo);
  };
}

/** What comes of an added masjid: whether the service has it, and whether its link gave times. */
export type Added = { sent: Promise<boolean>; read: Promise<boolean> };

/** Saves a masjid that the user typed, as their own. */
export function addMasjid(draft: MasjidAddDraft, photo: boolean): Added | null {
  const at = new Date();
  if (!settings.update((now) => withAddedMasjid(now, draft, at))) return null;
  if (photo && draft.shared) holdPhoto(at.toISOString());
  else {
    dropDraftPhoto();
    dropPhotos();
  }
  const typed = Object.keys(draft.iqamah).length;
  const { shared, place, link, jumuah } = draft;
  log('masjid-added', { shared, place: place !== null, link: link !== null, typed, jumuah: jumuah.length });
  const url = normalizeMasjidUrl(link ?? '');
  const no = Promise.resolve(false);
  return { read: url && shared ? readAdded(url) : no, sent: shared ? sendAdded() : no };
}

/** Reads the times of its site. Those that the user typed stay. */
async function readAdded(url: string): Promise<boolean> {
  const asked = settings.read();
  const key = masjidKey(asked.masjid, asked.friday);
  const result = await readSite(url, asked);
  return 'read' in result && settings.update((now) => withDefaultRead(now, key, result.read, new Date()));
}

/** Makes the masjid behind an address the user's own. Returns its name, or the reason why it can't be read. */
export async function followLink(
  url: string,
  wanted: () => boolean,
): Promise<{ name: string } | { error: string } | null> {
  const [result, entry] = await Promise.all([readSite(url, settings.read()), masjidOfWebsite(url)]);
  if (!wanted()) return null;
  if ('error' in result) return result;
  const saved = settings.update((now) => withLinkedDefault(now, result.read, new Date(), entry));
  return saved ? { name: settings.read().friday.masjid } : null;
}
