import { log } from '@/core/document/log';
import type { DeviceRecords, PersonRecords } from '@/core/document/records';
import type { PersistedState } from './persisted-state';
import { stored } from './stored';
import { t } from './texts';
import { toast } from './toast';

type Records<Document> = Omit<PersistedState<Document>, 'update'> & {
  /** With `quiet` the caller itself tells the user that the change wasn't saved. */
  update: (change: (now: Document) => Document, options?: { quiet?: boolean }) => boolean;
};

/** Records about the user that move to a new phone. */
export const person: Records<PersonRecords> = withFailureToast('person', stored('velmo.person.v1'));

/** Records that stay on this phone. */
export const device: Records<DeviceRecords> = withFailureToast('device', stored('velmo.person.device.v1'));

function withFailureToast<Document>(
  which: 'person' | 'device',
  kept: PersistedState<Document>,
): Records<Document> {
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
