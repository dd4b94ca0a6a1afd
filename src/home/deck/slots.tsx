import { type Href, router } from 'expo-router';
import { createContext, type ReactNode } from 'react';
import type { Settings } from '@/core/document/document';
import { MASJID_HOME_KM } from '@/core/document/masjid-terms';
import { prayersAt } from '@/core/document/updaters';
import { placeLabel } from '@/core/home/calculation';
import { masjidTimesDoor } from '@/core/home/deck';
import { homeMasjidView } from '@/core/home/masjid';
import type { SheetCard } from '@/core/home/sheet-cards';
import { effectiveMasjid } from '@/core/masjid/in-force';
import { ifCalculable } from '@/core/prayer/day';
import { distanceKm } from '@/core/prayer/geo';
import { useApp } from '@/src/state/AppProvider';
import { openPlace } from '@/src/state/openers';
import { useAt, useNow } from '@/src/ui/clock';
import { PromptCard } from './PromptCard';

/** A card on top of the deck, or nothing. The hook runs at every drawing and may keep a state of its own. */
export type CardSlot = { id: SheetCard; useCard: () => ReactNode };

/** The cards of all areas. The list never changes while the app runs: its hooks are called one after the other. */
export const CardSlots = createContext<readonly CardSlot[]>([]);

/** Where the times of the followed masjid are seen to. */
export function openMasjidTimes(settings: Settings) {
  const door = masjidTimesDoor(settings);
  if (door === '/masjid') openPlace(door);
  else router.push(door as Href);
}

function useNoIqamahCard() {
  const { settings, i18n } = useApp();
  const promptAt = useAt(
    (now) => ifCalculable(() => homeMasjidView(prayersAt(now, settings), settings, i18n).prompt),
    [settings, i18n],
  );
  const prompt = useNow(promptAt);
  if (prompt?.kind !== 'noIqamah') return null;
  const { title, detail } = prompt;
  return <PromptCard title={title} detail={detail} onPress={() => openMasjidTimes(settings)} />;
}

function useTravelCard() {
  const { settings, i18n } = useApp();
  const today = useNow((now) => {
    const inForce = effectiveMasjid(settings, now);
    return inForce.today ? inForce.name : null;
  });
  const { place } = settings.masjid;
  if (!place || distanceKm(settings.location, place) <= MASJID_HOME_KM) return null;
  return (
    <PromptCard
      icon="pin"
      title={i18n.t('nearby.here', { place: placeLabel(settings, i18n) })}
      detail={today === null ? i18n.t('deck.travel.detail') : i18n.t('deck.travel.today', { name: today })}
      onPress={() => openPlace('/masjid')}
    />
  );
}

export const HOME_CARDS: readonly CardSlot[] = [
  { id: 'noIqamah', useCard: useNoIqamahCard },
  { id: 'travel', useCard: useTravelCard },
];
