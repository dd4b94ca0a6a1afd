import { log } from '@/core/document/log';
import {
  type DeviceRecords,
  defaultDeviceRecords,
  defaultPersonRecords,
  PERSON_DEVICE_KEY,
  type PersonRecords,
  readDeviceRecords,
  readPersonRecords,
  saveDeviceRecords,
  savePersonRecords,
} from '@/core/document/records';
import { PERSON_KEY } from '@/core/document/split-store';
import { sqliteStore } from '@/src/platform/key-value';
import { type Persisted, persisted } from './persisted';
import { t } from './texts';
import { toast } from './toast';

type Records<Document> = Omit<Persisted<Document>, 'update'> & {
  /** `quiet` leaves it to the caller to say that a change was refused. */
  update: (change: (now: Document) => Document, options?: { quiet?: boolean }) => boolean;
};

/** What the app remembers of its person, and what travels with them from phone to phone. */
export const person: Records<PersonRecords> = sayingRefusals('person', {
  load: () => readPersonRecords(sqliteStore),
  text: () => sqliteStore.get(PERSON_KEY),
  blank: defaultPersonRecords,
  save: (records) => savePersonRecords(sqliteStore, records),
});

/** What belongs to this phone alone. */
export const device: Records<DeviceRecords> = sayingRefusals('device', {
  load: () => readDeviceRecords(sqliteStore),
  text: () => sqliteStore.get(PERSON_DEVICE_KEY),
  blank: defaultDeviceRecords,
  save: (records) => saveDeviceRecords(sqliteStore, records),
});

function sayingRefusals<Document>(
  which: 'person' | 'device',
  port: Parameters<typeof persisted<Document>>[0],
): Records<Document> {
  const stored = persisted(port);
  return {
    ...stored,
    update: (change, { quiet = false } = {}) => {
      if (stored.update(change)) return true;
      log('person-save-failed', { which });
      if (!quiet) toast(t('person.saveFailed'));
      return false;
    },
  };
}
