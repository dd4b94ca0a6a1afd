import type { PlaylistPart } from '@/core/document/reading';
import { pageOf } from '@/core/quran/units';
import type { I18n } from '@/core/text/i18n';
import { type FoundPlaylist, playlistAyahs } from './playlists';
import { partLabel } from './texts';

/** A part as its playlist shows it. */
export type PartRow = {
  /** Stays with the part when it is moved. */
  key: string;
  number: string;
  title: string;
  detail: string;
  reference: string;
  part: PlaylistPart;
};

export function partRows(
  { items }: Pick<FoundPlaylist, 'items'>,
  hasAudio: (surah: number) => boolean,
  i18n: I18n,
): PartRow[] {
  const { t, number, count } = i18n;
  const seen = new Map<string, number>();
  return items.map(({ ref = '', ...part }, at) => {
    const name = `${part.surah}:${part.from}-${part.to}`;
    const times = seen.get(name) ?? 0;
    seen.set(name, times + 1);
    const words = {
      ayahs: count('ayah', playlistAyahs([part])),
      page: number(pageOf(part.surah, part.from)),
    };
    return {
      key: `${name} ${times}`,
      number: number(at + 1),
      title: partLabel(part, i18n),
      detail: t(hasAudio(part.surah) ? 'player.list.part' : 'player.list.part.missing', words),
      reference: ref,
      part,
    };
  });
}
