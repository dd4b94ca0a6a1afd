export type AyahPlace = { readonly surah: number; readonly ayah: number };

/** `word` counts from 0 in the ayah. */
export type WordPlace = AyahPlace & { readonly word: number };

/** Some ayahs of one surah, or just one. */
export type Passage = AyahPlace & { readonly ayahEnd?: number };
