import type { I18n } from '@/core/text/i18n';

/** A small word under the home's place: a question, or something to know today. */
export type HomeChip = { id: 'stillHere' | 'timesMoved' | 'chooseMasjid' | 'day' | 'quiet'; text: string };
export type TravelChip = HomeChip & { id: 'stillHere' | 'timesMoved' };

type Chips = { travel: TravelChip | null; chooseMasjid: boolean; day: string; quiet: string };

/** One question at a time: where the phone is comes before which masjid is near. */
export function homeChips({ travel, chooseMasjid, day, quiet }: Chips, { t }: I18n): HomeChip[] {
  const masjid: HomeChip = { id: 'chooseMasjid', text: chooseMasjid ? t('home.masjid.choose') : '' };
  const chips: HomeChip[] = [travel ?? masjid, { id: 'day', text: day }, { id: 'quiet', text: quiet }];
  return chips.filter(({ text }) => text);
}
