import type { WordRange } from '@/core/hifz/course';
import { ayahNumbers } from '@/core/quran/units';
import { AyahText } from '@/src/quran/AyahText';
import { quranText } from '@/src/quran/text';
import { useLayout } from '@/src/ui/layout';

/** The words of an ayah as the recognition counts them: pause signs are words too. */
export const wordsOfAyah = (surah: number, ayah: number) =>
  quranText.ayah('ar', surah, ayah).split(' ').filter(Boolean);

type Props = {
  surah: number;
  from: number;
  to: number;
  /** The words to show clearly, of a single ayah. The others are faint. */
  only?: WordRange;
  /** The word that is playing, counted from 1. */
  heard?: { ayah: number; word: number } | null;
  size?: number;
};

/** Shows ayahs in the Madinah script, whose words the recognition counts in the same way. */
export function Ayahs({ surah, from, to, size, ...marked }: Props) {
  const { kind } = useLayout();
  const arabic = ayahNumbers({ from, to }).map((ayah) => quranText.ayah('ar', surah, ayah));
  return (
    <AyahText
      verse={{ surah, from, to, arabic }}
      script="madinah"
      size={size ?? (kind === 'tablet' ? 36 : 31)}
      {...marked}
    />
  );
}
