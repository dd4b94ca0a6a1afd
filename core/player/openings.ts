import type { PackFiles, Prelude } from '@/core/content/packs';

/** "next" follows a surah that has ended: the refuge from Satan was sought already. */
export type OpeningMode = 'fresh' | 'next';

export type Opening = { which: Prelude; address: string };

/** What is said before a surah from an ayah on, as far as it can be had. */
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
