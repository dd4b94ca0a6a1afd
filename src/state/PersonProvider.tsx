import {
  createContext,
  type PropsWithChildren,
  useContext,
  useEffect,
  useMemo,
  useState,
  useSyncExternalStore,
} from 'react';
import { type DocumentPort, keepDocument } from '@/core/document/keeper';
import { log } from '@/core/document/log';
import {
  type DeviceRecords,
  defaultDeviceRecords,
  defaultPersonRecords,
  type PersonRecords,
  pruneDeviceRecords,
  readDeviceRecords,
  readPersonRecords,
  saveDeviceRecords,
  savePersonRecords,
} from '@/core/document/records';
import { placeDateAt } from '@/core/prayer/civil-date';
import { sqliteStore } from '@/src/platform/key-value';
import { useApp } from '@/src/state/AppProvider';
import { toast } from '@/src/state/toast';
import { useTick } from '@/src/ui/clock';
import { useI18n } from '@/src/ui/i18n';

/** `quiet` leaves it to the caller to say that a change was refused. */
export type UpdateRecords<Records> = (
  change: (now: Records) => Records,
  options?: { quiet?: boolean },
) => boolean;

export type PersonState = {
  /** What travels with the person from phone to phone. */
  person: PersonRecords;
  /** What belongs to this phone alone. */
  device: DeviceRecords;
  updatePerson: UpdateRecords<PersonRecords>;
  updateDevice: UpdateRecords<DeviceRecords>;
};

const PersonContext = createContext<PersonState | null>(null);

export function usePerson(): PersonState {
  const state = useContext(PersonContext);
  if (!state) throw new Error('usePerson outside PersonProvider');
  return state;
}

export function PersonProvider({ children }: PropsWithChildren) {
  const [person, updatePerson] = useRecords('person', personPort);
  const [device, updateDevice] = useRecords('device', devicePort);
  const { zone = '' } = useApp().settings.location;

  useEffect(() => {
    updatePerson((records) =>
      records.companion.firstSeen
        ? records
        : { ...records, companion: { ...records.companion, firstSeen: placeDateAt(new Date(), zone) } },
    );
  }, [updatePerson, zone]);
  useTick((now) => updateDevice((records) => pruneDeviceRecords(records, now.getTime())));

  const state = useMemo(
    () => ({ person, device, updatePerson, updateDevice }),
    [person, device, updatePerson, updateDevice],
  );
  return <PersonContext value={state}>{children}</PersonContext>;
}

const personPort: DocumentPort<PersonRecords> = {
  load: () => readPersonRecords(sqliteStore),
  blank: defaultPersonRecords,
  save: (records) => savePersonRecords(sqliteStore, records),
};
const devicePort: DocumentPort<DeviceRecords> = {
  load: () => readDeviceRecords(sqliteStore),
  blank: defaultDeviceRecords,
  save: (records) => saveDeviceRecords(sqliteStore, records),
};

function useRecords<Records>(
  which: 'person' | 'device',
  port: DocumentPort<Records>,
): [Records, UpdateRecords<Records>] {
  const i18n = useI18n();
  const [kept] = useState(() => keepDocument(port));
  const update = useMemo<UpdateRecords<Records>>(
    () =>
      (change, { quiet = false } = {}) => {
        if (kept.update(change)) return true;
        log('person-save-failed', { which });
        if (!quiet) toast(i18n.t('person.saveFailed'));
        return false;
      },
    [kept, which, i18n],
  );
  return [useSyncExternalStore(kept.subscribe, kept.read), update];
}
