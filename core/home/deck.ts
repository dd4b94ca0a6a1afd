import type { SeasonState } from '@/core/companion/season';
import type { StageKind } from '@/core/document/terms';

// What the home's deck shows, and when.

/** The rows of "Your Quran": reading on, the lesson due, the reading plan, and what suits the hour. */
type DeckRows = { cont: boolean; hifz: boolean; plan: boolean; now: boolean };

type QuranToday = { resume: boolean; hifzDue: boolean; planLive: boolean; nowLive: boolean };

/** A reading plan for today replaces the suggestion for this hour. */
export const quranRows = ({ resume, hifzDue, planLive, nowLive }: QuranToday): DeckRows => ({
  cont: resume,
  hifz: hifzDue,
  plan: planLive,
  now: nowLive && !planLive,
});

export const quranShows = ({ cont, hifz, plan, now }: DeckRows) => cont || hifz || plan || now;

/** The reading after a prayer doesn't count as a suggestion for this hour. */
export const forNowLive = ({ kind }: { kind: string }) => kind !== 'after';

export const tvsTileShows = (paired: number) => paired > 0;

/** Asks the TVs what they show only while the user can see the answer. */
export const watchTvs = ({
  focused,
  raised,
  paired,
}: {
  focused: boolean;
  raised: boolean;
  paired: number;
}) => focused && raised && tvsTileShows(paired);

/** The events of the calendar that the season's card already shows. */
export function seasonCovers(season: SeasonState): string[] {
  if (season.which === 'jumuah' || season.which === 'ramadan') return [season.which];
  if (season.which !== 'season') return [];
  if (season.season !== 'fasting') return [season.season];
  const { reason } = season.fast;
  return ['whiteDays', 'ashura', 'arafah'].includes(reason) ? [reason] : [];
}

/** Each event once, without Friday, which has a card of its own. */
export function comingEvents<Event extends { id: string }>(events: readonly Event[], season: SeasonState) {
  const shown = new Set(['jumuah', ...seasonCovers(season)]);
  return events.filter(({ id }) => !shown.has(id) && shown.add(id));
}

/** The calendar on the stage shows the same events. */
export const comingUpShows = (onStage: StageKind) => onStage !== 'calendar';
