/**
 * The addresses of the app's services. In the browser that is where the app came from, on a phone what its build was
 * given. Without any a phone reaches nothing: the default address never exists.
 */
const HOUSE =
  given(process.env.EXPO_PUBLIC_SERVICES) ??
  (typeof document === 'undefined' ? 'https://velmo.example' : location.origin);

/** The catalog, packs, page fonts, pictures, the masjid directory and new releases of the app. */
export const PACK_SERVER = given(process.env.EXPO_PUBLIC_PACK_SERVER) ?? HOUSE;

/** Timetables of masjids, and new masjids that users send. */
export const MASJID_SERVICE = given(process.env.EXPO_PUBLIC_MASJID_SERVICE) ?? HOUSE;

/** Suggestions for a typed address. */
export const GEO_SERVICE = given(process.env.EXPO_PUBLIC_GEO_SERVICE) ?? HOUSE;

/** Takes the recordings that users contribute to the listening model. */
export const CONTRIBUTION_SERVICE = given(process.env.EXPO_PUBLIC_CONTRIBUTION_SERVICE) ?? HOUSE;

/** Keeps messages for a paired TV on another network. */
export const TV_MAILBOX = given(process.env.EXPO_PUBLIC_TV_MAILBOX) ?? HOUSE;

export const PACK_HOST = PACK_SERVER.replace(/^https?:\/\//, '');

export const WEB_DOMAIN = 'velmo.example';

export const SUPPORT_EMAIL = `support@${WEB_DOMAIN}`;

/** The address without a slash at its end: each request adds its own, and updates come only from below the address. */
function given(address?: string) {
  return address?.replace(/\/+$/, '');
}
