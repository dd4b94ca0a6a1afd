import type { PackFiles, Prelude } from '@/core/content/packs';

/** "next" continues after another surah, so the refuge from Satan isn't sought again. */
export type OpeningMode = 'fresh' | 'next';

export type Opening = { which: Prelude; address: string };

/** Returns what is said before a surah that starts at an ayah, as far as there are files for it. */
export function openingsOf(files: PackFiles, surah: number, ayah: number, mode: OpeningMode): Opening[] {
  // Al-Fatiha begins with the basmala itself, and At-Tawba without it.
  const basmala = ayah === 1 && surah !== 1 && surah !== 9;
  const wanted: Prelude[] = [];
  if (mode === 'fresh') wanted.push('istiadhah');
  if (basmala) wanted.push('basmala');
  return wanted.flatMap((which) => {
    const address = files.prelude(which);
    return address ? [{ which, address }] : [];
  });
}
