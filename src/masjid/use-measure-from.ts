import { useEffect, useState } from 'react';
import { originOf } from '@/core/masjid/distance';
import type { GeoPoint } from '@/core/prayer/geo';
import { quietFix, requestFix } from '@/src/places/locate';
import { t } from '@/src/state/texts';
import { toast } from '@/src/state/toast';
import { useView } from '@/src/state/use-view';

/** The place from which distances are measured. The phone's position is used for nothing else, and sent nowhere. */
export function useMeasureFrom() {
  const [fix, setFix] = useState<GeoPoint | null>(null);
  const [asking, setAsking] = useState(false);
  useEffect(() => {
    let here = true;
    quietFix().then(
      (found) => here && found && setFix(found),
      () => undefined, // the user's place serves as well
    );
    return () => {
      here = false;
    };
  }, []);
  const askPhone = async () => {
    setAsking(true);
    const found = await requestFix(20_000).catch(() => 'nofix' as const);
    setAsking(false);
    if (typeof found === 'string') toast(t(found === 'denied' ? 'location.denied' : 'location.failed'));
    else setFix(found);
  };
  return { origin: useView((_, settings) => originOf(fix, settings), [fix]), asking, askPhone };
}
