import { useCallback } from 'react';
import type { Settings } from '@/core/document/document';
import { log } from '@/core/document/log';
import {
  emptyHifz,
  type HifzState,
  type LessonEntry,
  type LessonProgress,
  type RevisionKind,
  type RevisionMark,
  readHifz,
  saveHifz,
} from '@/core/hifz/document';
import { type LessonPlan, nextLesson } from '@/core/hifz/lessons';
import { keepSession, migrateLessons, withKnown, withLesson, withProgress } from '@/core/hifz/log';
import type { TasmiReport } from '@/core/hifz/report';
import {
  recentLessons,
  revisionStatus,
  revisionsDue,
  revisionToday,
  withRevision,
} from '@/core/hifz/revision';
import { dayNumberOf } from '@/core/prayer/civil-date';
import type { Portion } from '@/core/quran/units';
import { sqliteStore } from '@/src/platform/key-value';
import { kept } from '@/src/state/kept';
import { settings } from '@/src/state/settings';
import { useNow } from '@/src/ui/clock';

const stored = kept<HifzState>({
  load: () => readHifz(sqliteStore),
  blank: emptyHifz,
  save: (next) => saveHifz(sqliteStore, next),
});

/** Each answers whether the change was saved. Days are those of the phone's clock at that moment. */
export const hifz = {
  read: stored.read,
  use: stored.use,
  learn: (portion: Portion, mark: LessonEntry['mark']) =>
    change((now) => withLesson(now, portion, today(), mark)),
  revise: (kind: RevisionKind, mark: RevisionMark, stumbled?: readonly Portion[]) =>
    change((now) => withRevision(now, today(), kind, mark, stumbled)),
  setKnown: (portions: readonly Portion[], known: boolean) =>
    change((now) => withKnown(now, portions, known, today())),
  /** Null when a lesson is over. */
  keepStep: (at: LessonProgress | null) => change((now) => withProgress(now, at)),
  record: (report: TasmiReport) => change((now) => keepSession(now, report)),
  session: (id: string) => stored.read().sessions.find((session) => session.id === id) ?? null,
};

const today = () => dayNumberOf(new Date());

function change(make: (now: HifzState) => HifzState): boolean {
  const saved = stored.update((now) => make(migrateLessons(now, settings.read().hifz.learnedUpTo, today())));
  if (!saved) log('hifz-save-failed');
  return saved;
}

export const lessonPlan = ({ hifz: { lessonUnit, newAyahs } }: Settings): LessonPlan => ({
  unit: lessonUnit,
  size: newAyahs,
});

/** What there is to learn and to revise today. */
export function useHifzDay() {
  const day = useNow(dayNumberOf);
  const plan = settings.use(lessonPlan);
  const learnedUpTo = settings.use((all) => all.hifz.learnedUpTo);
  const view = useCallback(
    (state: HifzState) => {
      const now = migrateLessons(state, learnedUpTo, day);
      return {
        day,
        lessons: now.lessons,
        sessions: now.sessions,
        progress: now.at,
        /** Null when everything is learned. */
        lesson: nextLesson(now.lessons, plan),
        learnedToday: now.lessons.some((entry) => entry.mark !== 'known' && entry.day === day),
        due: revisionsDue(now, day),
        recent: revisionToday(now, day, 'recent'),
        recentCount: recentLessons(now, day).length,
        old: revisionToday(now, day, 'old'),
        marks: now.rev[day] ?? {},
        status: { recent: revisionStatus(now, day, 'recent'), old: revisionStatus(now, day, 'old') },
      };
    },
    [day, plan, learnedUpTo],
  );
  return stored.use(view);
}
