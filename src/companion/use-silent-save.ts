import { useState } from 'react';
import type { DeviceRecords, PersonRecords } from '@/core/document/records';
import { device, person } from '@/src/state/records';
import { useI18n } from '@/src/ui/i18n';

/**
 * Saves records without a toast on failure: the card or sheet shows `refused`. Both functions return whether it was
 * saved.
 */
export function useSilentSave(initiallyRefused = false) {
  const { t } = useI18n();
  const [isRefused, setRefused] = useState(initiallyRefused);
  const showResult = (saved: boolean) => {
    setRefused(!saved);
    return saved;
  };
  return {
    refused: isRefused ? t('person.saveFailed') : '',
    savePerson: (change: (now: PersonRecords) => PersonRecords) =>
      showResult(person.update(change, { quiet: true })),
    saveDevice: (change: (now: DeviceRecords) => DeviceRecords) =>
      showResult(device.update(change, { quiet: true })),
  };
}
