import type { Settings } from '@/core/document/document';
import type { Playlist, PlaylistPart } from '@/core/document/reading';
import {
  OWN_PLAYLIST_ITEMS_MAX,
  OWN_PLAYLISTS_MAX,
  PLAYLIST_NAME_MAX,
  type ReadyPlaylistId,
  type VoiceMode,
} from '@/core/document/terms';
import { clamp } from '@/core/numbers';
import { SURAHS } from '@/core/quran/surahs';
import { portionAyahs } from '@/core/quran/units';
import { truncateTrimmed } from '@/core/text/truncate';

// The playlists that come with the app, and changes to the user's own.

/** A part of one of the app's playlists, with the hadith that it is based on. */
type ReadyPart = PlaylistPart & { ref?: string };

export type ReadyPlaylist = {
  id: ReadyPlaylistId;
  name: string;
  arabic: string;
  tone: 'night' | 'aqua' | 'green' | 'gold';
  /** Hadith collections and numbers, joined by " · ". */
  ref: string;
  note: string;
  items: readonly ReadyPart[];
};

const surah = (number: number, ref?: string): ReadyPart => ({
  surah: number,
  from: 1,
  to: SURAHS[number - 1].ayahs,
  ...(ref && { ref }),
});
const ayahs = (of: number, from: number, to: number, ref: string): ReadyPart => ({
  surah: of,
  from,
  to,
  ref,
});
const KURSI = ayahs(2, 255, 255, 'Before sleep · Sahih al-Bukhari 2311');

export const READY_PLAYLISTS: readonly ReadyPlaylist[] = [
  {
    id: 'sleep',
    name: 'Before sleep',
    arabic: 'قبل النوم',
    tone: 'night',
    ref: 'Sahih al-Bukhari 2311, 5009, 5017 · Sunan Abi Dawud 5055',
    note: 'What the Prophet ﷺ recited or taught to recite on going to bed.',
    items: [
      KURSI,
      ayahs(2, 285, 286, 'At night · Sahih al-Bukhari 5009'),
      ...[112, 113, 114].map((number) => surah(number, 'Each night in bed · Sahih al-Bukhari 5017')),
      surah(109, 'Last before sleep · Sunan Abi Dawud 5055'),
    ],
  },
  {
    id: 'night',
    name: 'Al-Isra and Az-Zumar',
    arabic: 'كل ليلة',
    tone: 'night',
    ref: 'Jami’ at-Tirmidhi 3405',
    note: 'The Prophet ﷺ would not sleep until he had recited these two surahs.',
    items: [surah(17), surah(39)],
  },
  {
    id: 'prayer',
    name: 'After each prayer',
    arabic: 'دبر كل صلاة',
    tone: 'aqua',
    ref: 'Sunan Abi Dawud 1523',
    note: 'The report names the surahs of refuge, the last two; Al-Ikhlas is commonly recited with them.',
    items: [surah(112), surah(113), surah(114)],
  },
  {
    id: 'ruqyah',
    name: 'Ruqyah',
    arabic: 'الرقية',
    tone: 'green',
    ref: 'Sahih al-Bukhari 5735, 5736',
    note: 'Surahs recited over the sick, as the Companions did and the Prophet ﷺ did for himself.',
    items: [
      surah(1, 'Recited over a man who was stung · Sahih al-Bukhari 5736'),
      ...[112, 113, 114].map((number) =>
        surah(number, 'Recited in his last illness · Sahih al-Bukhari 5735'),
      ),
    ],
  },
  {
    id: 'friday',
    name: 'Friday',
    arabic: 'الجمعة',
    tone: 'gold',
    ref: 'A report outside the six books',
    note: 'Al-Kahf is recited on Friday, from the sunset before it to its own.',
    items: [surah(18)],
  },
  {
    id: 'kursi',
    name: 'Ayat al-Kursi',
    arabic: 'آية الكرسي',
    tone: 'aqua',
    ref: 'Sahih al-Bukhari 2311',
    note: 'The ayah that guards whoever recites it on going to bed.',
    items: [KURSI],
  },
];

export const readyPlaylist = (id: string): ReadyPlaylist | null =>
  READY_PLAYLISTS.find((list) => list.id === id) ?? null;

export type FoundPlaylist = {
  id: string;
  name: string;
  items: readonly ReadyPart[];
  /** The app's playlist, or null if it is the user's own. */
  ready: ReadyPlaylist | null;
};

type Lists = readonly Playlist[];

export function findPlaylist(id: string | null, lists: Lists): FoundPlaylist | null {
  const ready = id ? readyPlaylist(id) : null;
  const found = ready ?? lists.find((list) => list.id === id);
  return id && found ? { id, name: found.name, items: found.items, ready } : null;
}

export const playlistAyahs = portionAyahs;
export const isWholeSurah = ({ surah: number, from, to }: PlaylistPart) =>
  from === 1 && to === SURAHS[number - 1]?.ayahs;

/** The first part that holds the ayah, or -1. */
export const playlistPartAt = (parts: readonly PlaylistPart[], of: number, ayah: number) =>
  parts.findIndex((part) => part.surah === of && part.from <= ayah && ayah <= part.to);

// Changes to the user's own playlists. Each returns the same array if there is nothing to change, or no room.

export function newPlaylistId(lists: Lists, seed: number): string {
  for (let number = Math.max(0, Math.floor(seed)); ; number += 1) {
    const id = `u${number.toString(36)}`;
    if (!findPlaylist(id, lists)) return id;
  }
}

const cleanName = (name: string) => truncateTrimmed(name.replace(/\s+/g, ' '), PLAYLIST_NAME_MAX);

function cleanPart(part: PlaylistPart): PlaylistPart | null {
  const [from, to] = [Math.floor(part.from), Math.floor(part.to)];
  const fits = from >= 1 && to >= from && to <= SURAHS[part.surah - 1]?.ayahs;
  return fits ? { surah: part.surah, from, to } : null;
}

/** Null if the name is empty, or there are too many playlists. */
export function createPlaylist(lists: Lists, name: string, seed: number, first?: PlaylistPart) {
  const clean = cleanName(name);
  if (!clean || lists.length >= OWN_PLAYLISTS_MAX) return null;
  const id = newPlaylistId(lists, seed);
  const part = first && cleanPart(first);
  return { id, lists: [...lists, { id, name: clean, items: part ? [part] : [] }] };
}

const changeList = (lists: Lists, id: string, change: (list: Playlist) => Playlist): Lists =>
  lists.some((list) => list.id === id && change(list) !== list)
    ? lists.map((list) => (list.id === id ? change(list) : list))
    : lists;

const changeParts = (
  lists: Lists,
  id: string,
  change: (items: readonly PlaylistPart[]) => readonly PlaylistPart[],
): Lists =>
  changeList(lists, id, (list) => {
    const items = change(list.items);
    return items === list.items ? list : { ...list, items: [...items] };
  });

export const renamePlaylist = (lists: Lists, id: string, name: string): Lists => {
  const clean = cleanName(name);
  return changeList(lists, id, (list) => (!clean || clean === list.name ? list : { ...list, name: clean }));
};

export const addToPlaylist = (lists: Lists, id: string, part: PlaylistPart): Lists =>
  insertPlaylistPart(lists, id, Number.POSITIVE_INFINITY, part);

export function insertPlaylistPart(lists: Lists, id: string, index: number, part: PlaylistPart): Lists {
  const clean = cleanPart(part);
  return changeParts(lists, id, (items) => {
    if (!clean || items.length >= OWN_PLAYLIST_ITEMS_MAX) return items;
    const at = clamp(index, 0, items.length);
    return items.toSpliced(at, 0, clean);
  });
}

export const removeFromPlaylist = (lists: Lists, id: string, index: number): Lists =>
  changeParts(lists, id, (items) => (items[index] ? items.toSpliced(index, 1) : items));

export const movePlaylistPart = (lists: Lists, id: string, from: number, to: number): Lists =>
  changeParts(lists, id, (items) =>
    from === to || !items[from] || !items[to]
      ? items
      : items.toSpliced(from, 1).toSpliced(to, 0, items[from]),
  );

export const deletePlaylist = (lists: Lists, id: string): Lists =>
  lists.some((list) => list.id === id) ? lists.filter((list) => list.id !== id) : lists;

export const restorePlaylist = (lists: Lists, playlist: Playlist, index: number): Lists =>
  lists.length >= OWN_PLAYLISTS_MAX || lists.some(({ id }) => id === playlist.id)
    ? lists
    : lists.toSpliced(clamp(index, 0, lists.length), 0, playlist);

/** Changes the user's playlists by a function from above. Returns the same settings if nothing changes. */
export function withPlaylists(settings: Settings, change: (lists: Lists) => Lists): Settings {
  const { quran } = settings;
  const playlists = change(quran.playlists);
  return playlists === quran.playlists
    ? settings
    : { ...settings, quran: { ...quran, playlists: [...playlists] } };
}

// The voice of a list

const VOICES: readonly VoiceMode[] = ['recitation', 'both', 'translation'];

/** Playlists whose point is the recitation itself: they can't be played in translation alone. */
export const RECITED_ONLY_PLAYLISTS: readonly string[] = ['sleep', 'prayer', 'ruqyah', 'kursi'];

export const playlistVoicesFor = (id: string): readonly VoiceMode[] =>
  RECITED_ONLY_PLAYLISTS.includes(id) ? VOICES.filter((voice) => voice !== 'translation') : VOICES;

export function playlistVoice({ quran }: Settings, id: string): VoiceMode {
  const ready = readyPlaylist(id);
  const chosen = ready
    ? quran.playlistVoices[ready.id]
    : quran.playlists.find((list) => list.id === id)?.voice;
  const voice = chosen ?? quran.player.voice;
  return playlistVoicesFor(id).includes(voice) ? voice : 'recitation';
}

export function withPlaylistVoice(settings: Settings, id: string, voice: VoiceMode): Settings {
  const { quran } = settings;
  if (!playlistVoicesFor(id).includes(voice)) return settings;
  const ready = readyPlaylist(id);
  if (ready) {
    if (quran.playlistVoices[ready.id] === voice) return settings;
    return {
      ...settings,
      quran: { ...quran, playlistVoices: { ...quran.playlistVoices, [ready.id]: voice } },
    };
  }
  return withPlaylists(settings, (lists) =>
    changeList(lists, id, (list) => (list.voice === voice ? list : { ...list, voice })),
  );
}
