import { FARD } from '@/core/prayer/terms';

// The choices and limits of what is stored about masjids.

/** The parts of a masjid's timetable. The user can replace each with their own times. */
export const MASJID_MARK_PARTS = [...FARD, 'jumuah', 'eid', 'taraweeh'] as const;
export type MasjidPart = (typeof MASJID_MARK_PARTS)[number];

export const IQAMAH_MODES = ['off', 'after', 'at'] as const;
export type IqamahMode = (typeof IQAMAH_MODES)[number];
export const IQAMAH_STEP_MINUTES = 5;
export const IQAMAH_AFTER_MAX = 90;
export const IQAMAH_CHIME_OPTIONS = [0, 5, 10, 15, 20, 30] as const;
export const IQAMAH_CHANGES_MAX = 60;
export const LISTED_ADHAN_DAYS = 121;

export const JUMUAH_SESSIONS_MAX = 3;
export const JUMUAH_LABEL_MAX = 20;
export const EID_OCCASIONS = ['fitr', 'adha'] as const;
export type EidOccasion = (typeof EID_OCCASIONS)[number];
export const EID_SESSIONS_MAX = 4;
export const EID_VENUE_NAME_MAX = 60;
export const EID_NOTES_MAX = 160;

/** Whether a timetable was read from the masjid's own feed or from a web page. */
export const MASJID_CONFIDENCES = ['feed', 'page'] as const;
export const MASJID_RELATIONS = ['pray', 'committee'] as const;
export type MasjidRelation = (typeof MASJID_RELATIONS)[number];
export const MASJID_NAME_MAX = 40;
export const MASJID_ADDRESS_MAX = 160;
export const MASJID_PHONE_MAX = 30;
export const MASJID_EMAIL_MAX = 120;
export const MASJID_URL_MAX = 300;
export const SAVED_MASJIDS_MAX = 20;

/** Farther from the user than this, their masjid counts as away. */
export const MASJID_AWAY_KM = 100;
/** Nearer than this to their own masjid, the user is home again. */
export const MASJID_HOME_KM = 20;
