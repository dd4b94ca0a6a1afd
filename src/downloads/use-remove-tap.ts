import { useEffect, useState } from 'react';
import { wifiGate } from '@/src/content/wifi-gate';
import { timeToAct } from '@/src/platform/time-to-act';
import { toast } from '@/src/state/toast';
import { useI18n } from '@/src/ui/i18n';

const REMOVE_ARM_MS = 4000;

export type RemoveTap = { armed: string | null; tap: (id: string, remove: () => void) => void };

/** Removes on the second tap. The first tap arms one row for a few seconds. */
export function useRemoveTap(): RemoveTap {
  const { t } = useI18n();
  const [armed, arm] = useState<string | null>(null);
  useEffect(() => {
    if (!armed) return;
    const timer = setTimeout(() => arm(null), timeToAct(REMOVE_ARM_MS));
    return () => clearTimeout(timer);
  }, [armed]);

  const tap = (id: string, remove: () => void) => {
    if (armed !== id) return arm(id);
    arm(null);
    wifiGate.forget(id);
    remove();
    toast(t('downloads.removed'));
  };
  return { armed, tap };
}
