import { log } from '@/core/document/log';
import type { DeviceRecords, PersonRecords } from '@/core/document/records';
import type { Persisted } from './persisted';
import { stored } from './stored';
import { t } from './texts';
import { toast } from './toast';

type Records<Document> = Omit<Persisted<Document>, 'update'> & {
  /** `quiet` leaves it to the caller to say that a change was refused. */
  update: (change: (now: Document) => Document, options?: { quiet?: boolean }) => boolean;
};

/** What the app remembers of its person, and what travels with them from phone to phone. */
export const person: Records<PersonRecords> = sayingRefusals('person', stored('velmo.person.v1'));

/** What belongs to this phone alone. */
export const device: Records<DeviceRecords> = sayingRefusals('device', stored('velmo.person.device.v1'));

function sayingRefusals<Document>(which: 'person' | 'device', kept: Persisted<Document>): Records<Document> {
  return {
    ...kept,
    update: (change, { quiet = false } = {}) => {
      if (kept.update(change)) return true;
      log('person-save-failed', { which });
      if (!quiet) toast(t('person.saveFailed'));
      return false;
    },
  };
}
