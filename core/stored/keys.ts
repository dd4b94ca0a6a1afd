import * as v from 'valibot';
import { armedAdhan } from '@/core/adhan/calls';
import { heardStamp } from '@/core/car/place';
import { catalogStamps } from '@/core/content/catalog-keeper';
import { instant, listOf, oneOf, orNull } from '@/core/document/fields';
import { migrateSettings } from '@/core/document/migrate';
import { migrateDeviceRecords, migratePersonRecords, PERSON_DEVICE_KEY } from '@/core/document/records';
import { HIFZ_KEY, type KeyValueStore, PERSON_KEY, SETTINGS_KEY } from '@/core/document/split-store';
import { createDocumentPort, type StorageFormat } from '@/core/document/store';
import type { DocumentPort } from '@/core/document/stored-document';
import { parseHifz } from '@/core/hifz/document';
import { CONSENT_VERSION } from '@/core/listening/contribution/manifest';
import { aboutSchema, inviteSchema } from '@/core/listening/contribution/meta';
import { pairingSchema } from '@/core/tv/pairing-store';

const made = <Document>(read: (stored: unknown) => Document) => v.pipe(v.unknown(), v.transform(read));
const texts: v.GenericSchema<unknown, readonly string[]> = listOf(v.string());
const number = v.fallback(v.number(), 0);
/** A flag: 1 once something has happened. */
const mark = { schema: oneOf([0, 1], 0) };
const text = { schema: v.fallback(v.string(), ''), text: true };

/**
 * All that the app keeps in its store. To store something new, add a line: its schema gives the type and the default,
 * and cleans damaged texts; `moves` takes it along to a new phone, and can't change after a release, since the text
 * would stay behind in the other database. Read and change it with `stored()` of `src/state`.
 */
export const STORED_DOCUMENTS = {
  [SETTINGS_KEY]: { schema: made(migrateSettings), legacyKey: 'velmo_config', moves: true },
  [HIFZ_KEY]: { schema: made(parseHifz), moves: true },
  [PERSON_KEY]: { schema: made(migratePersonRecords), moves: true },
  [PERSON_DEVICE_KEY]: { schema: made(migrateDeviceRecords) },
  'velmo.tvs': { schema: listOf(pairingSchema) },

  'velmo.adhan.plan': { schema: listOf(armedAdhan) },
  'velmo.adhan.played': { schema: texts },
  'velmo.car.applied': { schema: number },
  'velmo.car.heardAt': { schema: orNull(heardStamp) },
  'velmo.car.voiceApplied': { schema: number },
  'velmo.catalog.channel': { schema: oneOf(['live', 'test'], 'live'), text: true },
  'velmo.catalog.chosen': { schema: texts },
  'velmo.catalog.live': text,
  'velmo.catalog.live.stamps': { schema: catalogStamps },
  'velmo.catalog.test': text,
  'velmo.catalog.test.stamps': { schema: catalogStamps },
  'velmo.catalog.versions': { schema: v.fallback(v.record(v.string(), v.string()), {}) },
  'velmo.contrib.about': { schema: v.fallback(aboutSchema, { mic: 'unknown' }) },
  'velmo.contrib.armed': mark,
  'velmo.contrib.consent': {
    schema: orNull(v.object({ version: v.literal(CONSENT_VERSION), at: instant })),
  },
  /** An earlier version kept the phone's secret key here. */
  'velmo.contrib.device': text,
  'velmo.contrib.invite': { schema: orNull(inviteSchema) },
  'velmo.downloads.voices': { schema: texts },
  'velmo.downloads.wifiOnly': { schema: oneOf([0, 1], 1) },
  'velmo.exactAlarms.asked': mark,
  'velmo.falak.regions': {
    schema: v.fallback(v.object({ at: number, list: v.unknown() }), { at: 0, list: null }),
  },
  'velmo.followClosed.fence': text,
  'velmo.hint.deck': mark,
  'velmo.masjid.device': text,
  'velmo.masjid.directoryFetched': { schema: number },
  /** One for each masjid: the day on which the user answered. */
  'velmo.masjid.offerAnswered': text,
  'velmo.masjid.pendingSubmission': text,
  'velmo.reader.fits': { schema: v.unknown() },
} satisfies Record<string, StorageFormat<unknown> & { moves?: boolean }>;

export type StoredKey = keyof typeof STORED_DOCUMENTS;
export type StoredValue<Key extends StoredKey> = v.InferOutput<(typeof STORED_DOCUMENTS)[Key]['schema']>;

export const TRAVELLING_KEYS = (Object.keys(STORED_DOCUMENTS) as StoredKey[]).filter(
  (key) => 'moves' in STORED_DOCUMENTS[key],
);

/** Opens the document under a key. `of` completes the key where it has one document for each masjid or the like. */
export const storedDocumentPort = <Key extends StoredKey>(
  store: KeyValueStore,
  key: Key,
  of?: string,
): DocumentPort<StoredValue<Key>> =>
  createDocumentPort(
    store,
    of === undefined ? key : `${key}.${of}`,
    STORED_DOCUMENTS[key] as StorageFormat<StoredValue<Key>>,
  );
