import { useEffect, useRef, useState } from 'react';
import { cityWithClock, placeLabel } from '@/core/home/calculation';
import { isSamePlace, withPlaceOf } from '@/core/places/naming';
import { movedThisRun } from '@/src/places/last-move';
import { type LocateOutcome, locateNow } from '@/src/places/locate';
import { settings } from '@/src/state/settings';
import { useView } from '@/src/state/use-view';
import { useI18n } from '@/src/ui/i18n';

const NOTE_MS = 5000;

/** The place as the day panel shows it. For a few seconds after `locate` it says what was found instead. */
export function usePlaceLine(): { text: string; locate: () => Promise<void> } {
  const i18n = useI18n();
  const { t } = i18n;
  const place = useView((_, settings, i18n) => placeLabel(settings, i18n));
  const line = useView(cityWithClock);
  const [note, setNote] = useState<string | null>(null);
  const busy = useRef(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);

  const applyOutcome = (outcome: LocateOutcome): string => {
    if (outcome.kind === 'moved') {
      const { label } = outcome.move.location;
      if (!settings.update(withPlaceOf(outcome.move))) return t('settings.saveFailed.phone');
      movedThisRun.set({ from: place, to: label });
      return t('home.location.moved', { label });
    }
    if (outcome.kind === 'same') return t('home.location.same', { label: place });
    return t(outcome.kind === 'denied' ? 'location.denied' : 'home.location.nofix');
  };

  const locate = async () => {
    if (busy.current) return;
    busy.current = true;
    clearTimeout(timer.current);
    setNote(t('home.location.checking'));
    const before = settings.read();
    const outcome = await locateNow(before, i18n).catch((): LocateOutcome => ({ kind: 'nofix' }));
    busy.current = false;
    // Locating takes a while, in which the user may have chosen another place.
    const isCurrent = isSamePlace(settings.read().location, before.location);
    setNote(isCurrent ? applyOutcome(outcome) : null);
    timer.current = setTimeout(() => setNote(null), NOTE_MS);
  };
  return { text: note ?? line, locate };
}
