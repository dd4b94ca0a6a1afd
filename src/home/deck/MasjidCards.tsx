import { MASJID_HOME_KM } from '@/core/document/masjid-terms';
import { prayersAt } from '@/core/document/updaters';
import { placeLabel } from '@/core/home/calculation';
import { homeMasjidView } from '@/core/home/masjid';
import { effectiveMasjid } from '@/core/masjid/in-force';
import { tryCalculate } from '@/core/prayer/day';
import { distanceKm } from '@/core/prayer/geo';
import { openMasjidTimes, openPlace } from '@/src/state/openers';
import { useView } from '@/src/state/use-view';
import { useI18n } from '@/src/ui/i18n';
import { PromptCard } from './PromptCard';

/** Asks for the iqamah times of a masjid without any. */
function useNoIqamahCard() {
  const prompt = useView((now, settings, i18n) =>
    tryCalculate(() => homeMasjidView(prayersAt(now, settings), settings, i18n).prompt),
  );
  if (prompt?.kind !== 'noIqamah') return null;
  const { title, detail } = prompt;
  return <PromptCard title={title} detail={detail} onPress={openMasjidTimes} />;
}

/** Offers a masjid near by to users who are away from their own. */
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

/** The home's own cards on top of its deck. */
export const HOME_CARDS = [
  { id: 'noIqamah', useCard: useNoIqamahCard },
  { id: 'travel', useCard: useTravelCard },
] as const;
