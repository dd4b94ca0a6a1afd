/**
 * Where the outside services stand: in the browser at the address that the app came from, on a phone where the
 * build says. Without a word from the build a phone reaches nobody: that name never exists.
 */
const HOUSE =
  process.env.EXPO_PUBLIC_SERVICES ??
  (typeof document === 'undefined' ? 'https://velmo.example' : location.origin);

/** The catalog, packs, page fonts, pictures, the masjid directory and new releases of the app. */
export const PACK_SERVER = process.env.EXPO_PUBLIC_PACK_SERVER ?? HOUSE;

/** Timetables of masjids and what people send in for them. */
export const MASJID_SERVICE = process.env.EXPO_PUBLIC_MASJID_SERVICE ?? HOUSE;

/** Suggestions for a typed address. */
export const GEO_SERVICE = process.env.EXPO_PUBLIC_GEO_SERVICE ?? HOUSE;

/** Recitations that people give to the listening model. */
export const CONTRIBUTION_SERVICE = process.env.EXPO_PUBLIC_CONTRIBUTION_SERVICE ?? HOUSE;

/** Keeps messages for a paired TV that is away. */
export const TV_MAILBOX = process.env.EXPO_PUBLIC_TV_MAILBOX ?? HOUSE;

export const PACK_HOST = PACK_SERVER.replace(/^https?:\/\//, '');

export const WEB_DOMAIN = 'velmo.example';

/** Where people write to who found something wrong. */
export const SUPPORT_EMAIL = `support@${WEB_DOMAIN}`;
