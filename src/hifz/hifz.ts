import { useMemo } from 'react';
import { type Settings, withQuran } from '@/core/document/document';
import { log } from '@/core/document/log';
import { type HifzDay, hifzDay } from '@/core/hifz/day';
import type {
  HifzState,
  LessonEntry,
  LessonProgress,
  RevisionKind,
  RevisionMark,
} from '@/core/hifz/document';
import type { LessonPlan } from '@/core/hifz/lessons';
import { keepSession, migrateLessons, withKnown, withLesson, withProgress } from '@/core/hifz/records';
import type { TasmiReport } from '@/core/hifz/report';
import { withRevision } from '@/core/hifz/revision';
import { dayNumberOf } from '@/core/prayer/civil-date';
import type { Portion } from '@/core/quran/units';
import { settings } from '@/src/state/settings';
import { stored } from '@/src/state/stored';
import { useNow } from '@/src/ui/clock';

const kept = stored('velmo.hifz.v1');

/** The user's lessons. Each change returns whether it was saved, and is dated by the phone's clock. */
export const hifz = {
  read: kept.read,
  use: kept.use,
  learn: (portion: Portion, mark: LessonEntry['mark']) =>
    change((now) => withLesson(now, portion, today(), mark)),
  /** `day`: see `revisionDay`. */
  revise: (
    day: number,
    kind: RevisionKind,
    mark: RevisionMark,
    stumbled: readonly Portion[],
    begunOn: number,
  ) => change((now) => withRevision(now, day, kind, mark, stumbled, begunOn)),
  setKnown: (portions: readonly Portion[], known: boolean, juz?: number) =>
    change((now) => withKnown(now, portions, known, today(), juz)),
  /** Pass null when the lesson is over. */
  keepStep: (at: LessonProgress | null) => change((now) => withProgress(now, at)),
  record: (report: TasmiReport) => change((now) => keepSession(now, report)),
  session: (id: string) => kept.read().sessions.find((session) => session.id === id) ?? null,
};

const today = () => dayNumberOf(new Date());

function change(make: (now: HifzState) => HifzState): boolean {
  const saved = kept.update((now) => make(migrateLessons(now, settings.read().hifz.learnedUpTo, today())));
  if (!saved) log('hifz-save-failed');
  return saved;
}

export const lessonPlan = ({ hifz: { lessonUnit, newAyahs } }: Settings): LessonPlan => ({
  unit: lessonUnit,
  size: newAyahs,
});

/** Today's lesson and revision. */
export function useHifzDay(): HifzDay {
  const day = useNow(dayNumberOf);
  const plan = settings.use(lessonPlan);
  const learnedUpTo = settings.use((all) => all.hifz.learnedUpTo);
  const state = kept.use();
  return useMemo(
    () => hifzDay(migrateLessons(state, learnedUpTo, day), day, plan),
    [state, learnedUpTo, day, plan],
  );
}

/** Switches the Quran tab to its side for memorising. */
export const showHifzSide = () =>
  void settings.update((now) => (now.quran.side === 'hifz' ? now : withQuran(now, { side: 'hifz' })));
