import { type Href, router } from 'expo-router';
import { createContext, type ReactNode } from 'react';
import type { Settings } from '@/core/document/document';
import { MASJID_HOME_KM } from '@/core/document/masjid-terms';
import { prayersAt } from '@/core/document/updaters';
import { placeLabel } from '@/core/home/calculation';
import { masjidTimesDoor } from '@/core/home/deck';
import type { SheetCard } from '@/core/home/deck-cards';
import { homeMasjidView } from '@/core/home/masjid';
import { effectiveMasjid } from '@/core/masjid/in-force';
import { tryCalculate } from '@/core/prayer/day';
import { distanceKm } from '@/core/prayer/geo';
import { openPlace } from '@/src/state/openers';
import { settings } from '@/src/state/settings';
import { useView } from '@/src/state/use-view';
import { useI18n } from '@/src/ui/i18n';
import { PromptCard } from './PromptCard';

/**
 * A card that an area may put on top of the deck. The hook runs at every render, may have state, and returns null for
 * no card.
 */
export type CardSlot = { id: SheetCard; useCard: () => ReactNode };

/** The cards of all areas. The list must stay the same while the app runs, since its hooks are called in a loop. */
export const CardSlots = createContext<readonly CardSlot[]>([]);

/** Opens the screen on which the followed masjid's times are set. */
export function openMasjidTimes(settings: Settings) {
  const door = masjidTimesDoor(settings);
  if (door === '/masjid') openPlace(door);
  else router.push(door as Href);
}

function useNoIqamahCard() {
  const prompt = useView((now, settings, i18n) =>
    tryCalculate(() => homeMasjidView(prayersAt(now, settings), settings, i18n).prompt),
  );
  if (prompt?.kind !== 'noIqamah') return null;
  const { title, detail } = prompt;
  return <PromptCard title={title} detail={detail} onPress={() => openMasjidTimes(settings.read())} />;
}

function useTravelCard() {
  const { t } = useI18n();
  const travel = useView((now, settings, i18n) => {
    const { place } = settings.masjid;
    if (!place || distanceKm(settings.location, place) <= MASJID_HOME_KM) return null;
    const inForce = effectiveMasjid(settings, now);
    return { place: placeLabel(settings, i18n), today: inForce.today && inForce.name };
  });
  if (!travel) return null;
  const { place, today } = travel;
  return (
    <PromptCard
      icon="pin"
      title={t('nearby.here', { place })}
      detail={today === null ? t('deck.travel.detail') : t('deck.travel.today', { name: today })}
      onPress={() => openPlace('/masjid')}
    />
  );
}

export const HOME_CARDS: readonly CardSlot[] = [
  { id: 'noIqamah', useCard: useNoIqamahCard },
  { id: 'travel', useCard: useTravelCard },
];
