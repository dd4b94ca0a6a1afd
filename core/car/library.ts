import { carAdhanEvents } from '@/core/adhan/plan';
import { blobUrl, type PackManifest, SURAH_NUMBERS } from '@/core/content/manifest';
import { type AyahCueTable, packFileName } from '@/core/content/packs';
import type { QuranPack } from '@/core/content/terms';
import type { Settings } from '@/core/document/document';
import type { DeviceRecords } from '@/core/document/records';
import type { Timings } from '@/core/player/timings';
import { SOUNDS } from '@/core/quran/names';
import { carSearchIndex } from '@/core/quran/search';
import { surahRows } from '@/core/quran/surah-rows';
import { SURAHS } from '@/core/quran/surahs';
import type { I18n } from '@/core/text/i18n';
import { type CarListenLists, carListen } from './lists';
import type { HeardStamp } from './place';

// All that the car's own player needs to know, in one file: it plays while the app is closed.

export type CarPackInput = {
  pack: QuranPack;
  /** What the pack server has; null while it hasn't answered. */
  manifest: PackManifest | null;
  /** Addresses of the voice's folder on the phone and of its timings, "" without any. */
  folder: string;
  cues: string;
  has: (name: string) => boolean;
};

type CarInput = {
  settings: Settings;
  device: DeviceRecords;
  i18n: I18n;
  now: Date;
  server: string;
  recitation: CarPackInput;
  translation: CarPackInput | null;
  stamp: HeardStamp | null;
};

const LIBRARY_VERSION = 3;

export function carLibrary(input: CarInput) {
  const { settings, device, i18n, now, server, recitation, translation, stamp } = input;
  const { quran, adhan } = settings;
  const find = carSearchIndex();
  return {
    v: LIBRARY_VERSION,
    packs: {
      recitation: packOf(recitation, server, i18n),
      translation: translation && packOf(translation, server, i18n),
    },
    surahs: surahRows(SURAHS, i18n).map(({ number, name, arabic, meta }) => ({
      n: number,
      name,
      arabic,
      ayahs: SURAHS[number - 1].ayahs,
      meta,
      find: find[number - 1],
    })),
    sounds: SOUNDS.map(([spelling, sound]) => ({ spelling: spelling.source, sound })),
    resume: carLibraryResume(quran, stamp),
    bookmarks: quran.bookmarks,
    continueNext: quran.player.continueNext,
    voice: quran.player.voice,
    downloads: quran.carDownloads,
    adhan: {
      inCar: adhan.inCar,
      events: carAdhanEvents(settings, now, device).map(({ key, at, prayer, start }) => ({
        key,
        at: Number(at),
        kind: prayer === 'fajr' ? 'fajr' : 'standard',
        title: i18n.t('car.adhan', { prayer: i18n.prayer(prayer) }),
        time: i18n.time(start),
      })),
    },
    listen: carListen(settings, i18n, now) satisfies CarListenLists,
    text: carTexts(i18n, recitation.pack.voice, translation?.pack.voice),
  };
}

/** Where the car goes on: the last ayah heard, or else the last one read. */
function carLibraryResume({ heard, resume }: Settings['quran'], stamp: HeardStamp | null) {
  if (!heard) return resume;
  const { surah, ayah } = heard;
  return { surah, ayah, ...(stamp && stamp.at > 0 && { at: stamp.at }) };
}

function packOf({ pack, manifest, folder, cues, has }: CarPackInput, server: string, i18n: I18n) {
  const known = new Map(manifest?.map((file) => [file.name, file]));
  const surahs = SURAH_NUMBERS.map((surah) => {
    const name = packFileName(pack, surah);
    const file = known.get(name);
    const told = file
      ? { url: blobUrl(server, pack.id, name), size: i18n.bytes(file.bytes) }
      : { url: '', size: '' };
    const { bytes = 0, sha256 = '' } = file ?? {};
    return [surah, { file: name, ...told, bytes, sha256, has: has(name) }];
  });
  return {
    id: pack.id,
    voice: pack.voice,
    dir: folder,
    files: pack.files,
    cues,
    surahs: Object.fromEntries(surahs) as Record<string, CarFile>,
  };
}

type CarFile = { file: string; url: string; bytes: number; size: string; sha256: string; has: boolean };

/** When each ayah begins and ends, for the car's steps from ayah to ayah. */
export const carCues = ({ id, cues }: Timings): AyahCueTable => ({
  id,
  surahs: Object.fromEntries(
    SURAH_NUMBERS.map((surah) => [surah, cues(surah).map(({ startMs, endMs }) => [startMs, endMs])]),
  ),
});

/** The car's texts. It fills some placeholders itself, so they stay in. */
const carTexts = ({ t }: I18n, voice: string, translation: string | undefined) => ({
  app: t('car.app'),
  continue: t('car.continue'),
  surahs: t('car.surahs'),
  bookmarks: t('car.bookmarks'),
  none: t('car.none'),
  ayahOf: t('car.ayahOf'),
  place: t('car.place'),
  prevAyah: t('car.prevAyah'),
  nextAyah: t('car.nextAyah'),
  voiceRecitation: t('car.voice.recitation', { voice }),
  voiceTranslation: translation ? t('car.voice.translation', { voice: translation }) : '',
  voiceBoth: t('car.voice.both'),
  tapToDownload: t('car.tapToDownload'),
  needsWifi: t('car.needsWifi'),
  downloadFailed: t('car.downloadFailed'),
  tabListen: t('qtab.side.listen'),
  tabSurah: t('qtab.seg.surah'),
  tabReciters: t('downloads.reciters'),
  tabFavourites: t('car.tab.favourites'),
  groupRecitation: t('car.group.recitation'),
  groupTranslation: t('settings.quran.translation'),
  groupAyahs: t('car.group.ayahs'),
  inUse: t('player.reciter.inUse'),
  onThisPhone: t('player.reciter.onPhone'),
  onThisPhoneCount: t('car.onThisPhone.count'),
  continueListening: t('player.listen.continue'),
  translationOnly: t('settings.voice.translation'),
  gettingReady: t('player.mini.loading'),
  upNext: t('car.upNext'),
  noLibrary: t('car.noLibrary'),
  forNow: t('car.forNow'),
  yourPlaylists: t('player.listen.yours'),
  readyMade: t('player.listen.ready'),
  playlistTitle: t('car.playlist.title'),
});
