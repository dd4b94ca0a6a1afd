import type { Settings } from '@/core/document/document';
import type { ReadingPlace } from '@/core/document/reading';
import { withReadingPlace } from '@/core/document/updaters';
import type { PlayerState } from '@/core/player/state';

// When listening, or a look at an ayah from elsewhere, moves the place where reading goes on.

/** Whether the reader is opened for a look that leaves the reading place alone. `from` is what opened it. */
export const isVisit = (from: string, place: ReadingPlace, resume: ReadingPlace | null) =>
  from !== 'reading' && (resume?.surah !== place.surah || resume.ayah !== place.ayah);

export const readerMovesReading = (visit: boolean) => !visit;

/** A playlist never does: it wanders through the Quran. */
export const heardMovesReading = ({ queue }: Pick<PlayerState, 'queue'>, visit: boolean) => !visit && !queue;

/** By choice, from a visit. */
export const withReadOnFromHere = (settings: Settings, { surah, ayah }: ReadingPlace): Settings =>
  withReadingPlace(settings, surah, ayah);
