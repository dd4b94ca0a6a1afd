import type { WordRange } from '@/core/hifz/course';
import { AyahText } from '@/src/quran/AyahText';
import { quranText } from '@/src/quran/text';
import { useLayout } from '@/src/ui/layout';

/** As recitations count them, signs too. */
export const wordsOfAyah = (surah: number, ayah: number) =>
  quranText.ayah('ar', surah, ayah).split(' ').filter(Boolean);

type Props = {
  surah: number;
  from: number;
  to: number;
  /** Of a single ayah; the others are faint. */
  only?: WordRange;
  /** The word that is heard, from 1. */
  heard?: { ayah: number; word: number } | null;
  size?: number;
};

/** Ayahs one after the other, in the script whose words are counted as those of a recitation. */
export function Ayahs({ surah, from, to, size, ...marked }: Props) {
  const { kind } = useLayout();
  const arabic = Array.from({ length: to - from + 1 }, (_, at) => quranText.ayah('ar', surah, from + at));
  return (
    <AyahText
      verse={{ surah, from, to, arabic }}
      script="madinah"
      size={size ?? (kind === 'tablet' ? 36 : 31)}
      {...marked}
    />
  );
}
