import * as v from 'valibot';
import { isRecord, recordOrEmpty, type UnknownRecord } from '@/core/json';
import { perPrayer } from '@/core/prayer/terms';
import {
  type AdhanSettings,
  DEVICE_FIELDS,
  locationSchema,
  PRIVATE_FIELDS,
  type QuranSettings,
  type Settings,
  settingsSchema,
} from './document';
import { numberBetween } from './fields';
import { PLANS_MAX } from './plan-terms';
import { type Reading, readingsSchema } from './reading';
import { ADHAN_SOUNDS, type AdhanSound, FIRST_READING_ID, HIFZ_HINTS, QURAN_SIZE_LIMITS } from './terms';

/** Makes valid settings of anything that was stored or sent. Each invalid field takes its default. */
export function migrateSettings(stored: unknown): Settings {
  const fields = recordOrEmpty(stored);
  const isLegacy = !(typeof fields.schemaVersion === 'number' && fields.schemaVersion >= 3);
  const settings = v.parse(settingsSchema, withDerivedFields(isLegacy ? fromLegacy(fields) : fields));
  return {
    ...settings,
    adhan: withConsistentSounds(settings.adhan),
    quran: withConsistentPlaces(settings.quran),
  };
}

/** Fills in missing fields, except for those of one device and the private ones. */
export function fillMissingFields(document: UnknownRecord): void {
  fill(document, migrateSettings(document), '');
}

const neverFilled: readonly string[] = [...DEVICE_FIELDS, ...PRIVATE_FIELDS];

function fill(target: UnknownRecord, reference: UnknownRecord, above: string) {
  for (const [key, value] of Object.entries(reference)) {
    const path = above + key;
    if (neverFilled.includes(path)) continue;
    if (target[key] === undefined) target[key] = value;
    else if (isRecord(target[key]) && isRecord(value)) fill(target[key], value, `${path}.`);
  }
}

const METHOD_NUMBERS: UnknownRecord = { 1: 'karachi', 2: 'isna', 3: 'mwl', 4: 'ummalqura', 5: 'egyptian' };
const LEGACY_SCHOOLS: UnknownRecord = {
  hanafi: 'hanafi',
  shafi: 'shafii',
  maliki: 'maliki',
  hanbali: 'hanbali',
};

/** The first versions of the app stored a few flat fields. */
const fromLegacy = (legacy: UnknownRecord): UnknownRecord => ({
  setupComplete: legacy.setupComplete,
  location: { lat: legacy.latitude, lng: legacy.longitude },
  method: lookUp(METHOD_NUMBERS, legacy.calcMethod),
  school: lookUp(LEGACY_SCHOOLS, legacy.school),
  adhan: { style: legacy.adhanStyle },
});

/** Derives fields that earlier builds lacked from those that they had. */
function withDerivedFields(stored: UnknownRecord): UnknownRecord {
  const { setupComplete, schoolAsked } = stored;
  const ambient = recordOrEmpty(stored.ambient);
  const hifz = recordOrEmpty(stored.hifz);
  const quran = recordOrEmpty(stored.quran);
  const sizes = recordOrEmpty(quran.sizes);
  return {
    ...stored,
    setupComplete: setupComplete === true && v.is(locationSchema, stored.location),
    schoolAsked: typeof schoolAsked === 'boolean' ? schoolAsked : setupComplete,
    ambient: { ...ambient, ayah: ambient.ayah === undefined ? ambient.quran : ambient.ayah },
    hifz: { ...hifz, hint: v.is(v.picklist(HIFZ_HINTS), hifz.hint) ? hifz.hint : hintFor(hifz.stallSeconds) },
    quran: {
      ...quran,
      sizes: {
        ...sizes,
        arabic: v.is(arabicSize, sizes.arabic) ? sizes.arabic : lookUp(ARABIC_SIZES, quran.verseSize),
      },
      plans: Array.isArray(quran.plans) ? quran.plans : onlyPlan(quran),
    },
  };
}

/** The reader's text size for each named size of the TV. */
const ARABIC_SIZES: UnknownRecord = { medium: 30, large: 36, xlarge: 44 };

const arabicSize = numberBetween(QURAN_SIZE_LIMITS.arabic[0], QURAN_SIZE_LIMITS.arabic[1]);

/** Earlier builds only had the seconds until a hint: a short wait means gentle hints. */
function hintFor(stallSeconds: unknown) {
  if (typeof stallSeconds !== 'number') return 'standard';
  if (stallSeconds <= 4.5) return 'gentle';
  return stallSeconds >= 9 ? 'firm' : 'standard';
}

/** Earlier builds had a single plan, always a paced one. */
function onlyPlan({ plan, readings, reading }: UnknownRecord) {
  const fields = recordOrEmpty(plan);
  if (fields.kind === 'own') return [];
  return [
    { ...fields, reading: activeOf(v.parse(readingsSchema, readings), reading)?.id ?? FIRST_READING_ID },
  ];
}

const activeOf = (readings: Reading[], id: unknown): Reading | undefined =>
  readings.find((reading) => reading.id === id) ?? readings[0];

/** The stored sound, unless it contradicts `silent`. */
export function matchingAdhanSound(sound: AdhanSound | undefined, silent: boolean): AdhanSound {
  if (sound && ADHAN_SOUNDS.includes(sound) && silent === (sound !== 'adhan')) return sound;
  return silent ? 'vibrate' : 'adhan';
}

const withConsistentSounds = (adhan: AdhanSettings): AdhanSettings => ({
  ...adhan,
  sound: perPrayer((prayer) => matchingAdhanSound(adhan.sound[prayer], adhan.silent[prayer])),
});

/** Makes the resume place equal that of the active reading, and drops plans whose reading is gone. */
function withConsistentPlaces(quran: QuranSettings): QuranSettings {
  const active = activeOf(quran.readings, quran.reading);
  const resume = quran.resume ?? (active ? { surah: active.surah, ayah: active.ayah } : null);
  const owners = quran.readings.length > 0 ? quran.readings.map(({ id }) => id) : [FIRST_READING_ID];
  return {
    ...quran,
    reading: active?.id ?? null,
    resume,
    readings: quran.readings.map((each) => (each === active ? { ...each, ...resume } : each)),
    plans: quran.plans.filter((plan) => owners.includes(plan.reading)).slice(0, PLANS_MAX),
    lastTranslation: quran.translation === 'off' ? quran.lastTranslation : quran.translation,
  };
}

const lookUp = (table: UnknownRecord, key: unknown) =>
  typeof key === 'string' || typeof key === 'number' ? table[key] : undefined;
