// The records that describe a voice and a text of the Quran.

/** What a build needs to use an entry of the catalog. */
export type ContentTerms = {
  needs?: string[];
  /** The lowest app number, by platform. */
  minApp?: { phone?: number; tv?: number };
  state?: 'live' | 'withdrawn';
};

/** A data file on the pack server. */
export type DataFileRef = { path: string; bytes: number; sha256: string };

/** A voice that reads the Quran or its translation, one sound file for each surah. */
export type QuranPack = {
  id: string;
  kind: 'recitation' | 'translation';
  voice: string;
  arabicVoice?: string;
  language: string;
  /** File name of a surah, with `{n}` for its number. */
  files: string;
  bitrateKbps: number;
  credit: string;
  source: string;
  /** Surahs whose files are inside the app. */
  bundled: readonly number[];
  location: 'bundled' | 'download';
  version: number;
  downloadBytes: number;
  /** How far the highlight is ahead of the sound. */
  leadMs: number;
  /** The text layer that a translation voice reads. */
  translation?: string;
  preludes?: { istiadhah?: string; basmala?: string };
};

/** A text of the Quran: a script, a transliteration or a translation. */
export type QuranLayer = {
  id: string;
  kind: 'arabic' | 'transliteration' | 'translation';
  language: string;
  dir: 'ltr' | 'rtl';
  name: string;
  /** The font that an Arabic text needs. Only texts with one are offered as scripts. */
  font?: string;
  /** Whether each ayah ends in its own number. */
  ownMarks?: boolean;
  source: { name: string; url: string; licence: string; via: string; sha256: string };
  bytes: number;
};

/** "off" means "no layer" in the settings, so no content can have that id. */
export const isContentId = (text: string) =>
  text.length <= 64 && text !== 'off' && /^[a-z0-9]+(-[a-z0-9]+)*$/.test(text);
