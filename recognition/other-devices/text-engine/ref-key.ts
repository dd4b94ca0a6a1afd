import type { AyahPlace } from '../../quran/places';

/** A verse as "2:255", some in a row as "2:5-7". */
export const refKey = ({ surah, ayah, ayah_end }: AyahPlace & { readonly ayah_end?: number | null }) =>
  ayah_end && ayah_end !== ayah ? `${surah}:${ayah}-${ayah_end}` : `${surah}:${ayah}`;
