// The prayers, and the choices by which their times are calculated.

/** The five obligatory prayers, in their order through the day. */
export const FARD = ['fajr', 'dhuhr', 'asr', 'maghrib', 'isha'] as const;
export type FardPrayer = (typeof FARD)[number];
export type PerPrayer<Value> = Record<FardPrayer, Value>;

/** One value for each prayer, made by its name. */
export const perPrayer = <Value>(make: (prayer: FardPrayer) => Value): PerPrayer<Value> => ({
  fajr: make('fajr'),
  dhuhr: make('dhuhr'),
  asr: make('asr'),
  maghrib: make('maghrib'),
  isha: make('isha'),
});

/** The calculation methods offered for choice. */
export const METHODS = ['isna', 'mwl', 'ummalqura', 'egyptian', 'karachi'] as const;
/** Stored settings may also hold "tehran", which isn't offered. */
export const KNOWN_METHODS = [...METHODS, 'tehran'] as const;
export type Method = (typeof KNOWN_METHODS)[number];

export const SCHOOLS = ['hanafi', 'shafii', 'maliki', 'hanbali'] as const;
export type School = (typeof SCHOOLS)[number];

/** Until when fajr is shown as running: until the sky brightens, or until sunrise. */
export const FAJR_ENDS = ['isfar', 'sunrise'] as const;
type FajrEnd = (typeof FAJR_ENDS)[number];

/** Local moon sightings differ from the Hijri calendar by a day or two, either way. */
export const HIJRI_ADJUST_LIMIT = 2;

/** What the calculation of a prayer day needs of the user's settings. */
export type CalcSettings = {
  location: { lat: number; lng: number; zone?: string };
  method: Method;
  school: School;
  /** Minutes added to each calculated time. */
  adjustments: PerPrayer<number> & { sunrise?: number };
  fajrDisplayEnd: FajrEnd;
  /** Isfar lies this many minutes before sunrise. */
  isfarMinutes: number;
  /** A prayer counts as upcoming this many minutes before it begins. */
  upcomingMinutes: number;
};
