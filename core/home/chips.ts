import type { I18n } from '@/core/text/i18n';

/** A small label under the place on the home: a question to the user, or something to know today. */
export type HomeChip = { id: 'stillHere' | 'timesMoved' | 'chooseMasjid' | 'day' | 'quiet'; text: string };
export type TravelChip = HomeChip & { id: 'stillHere' | 'timesMoved' };

type Chips = { travel: TravelChip | null; chooseMasjid: boolean; day: string; quiet: string };

/** Shows one question at a time: after a journey whether the place is right, else which masjid to follow. */
export function homeChips({ travel, chooseMasjid, day, quiet }: Chips, { t }: I18n): HomeChip[] {
  const masjid: HomeChip = { id: 'chooseMasjid', text: chooseMasjid ? t('home.masjid.choose') : '' };
  const chips: HomeChip[] = [travel ?? masjid, { id: 'day', text: day }, { id: 'quiet', text: quiet }];
  return chips.filter(({ text }) => text);
}
