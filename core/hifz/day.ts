import { type HifzState, REVISION_KINDS } from './document';
import { type LessonPlan, nextLesson } from './lessons';
import { overlap } from './portions';
import { withLesson } from './records';
import { revisionStatus, revisionsDue, revisionToday, withRevision } from './revision';

/** The lesson and revision of a day, and what the next day brings. */
export function hifzDay(hifz: HifzState, day: number, plan: LessonPlan) {
  const lesson = nextLesson(hifz.lessons, plan);
  const learnedToday = hifz.lessons.some((entry) => entry.mark !== 'known' && entry.day === day);
  const recent = revisionToday(hifz, day, 'recent');
  const status = { recent: revisionStatus(hifz, day, 'recent'), old: revisionStatus(hifz, day, 'old') };
  const revised = REVISION_KINDS.filter((kind) => status[kind] === 'due' || status[kind] === 'again').reduce(
    (now, kind) => withRevision(now, day, kind, 'clean'),
    hifz,
  );
  const evening = lesson && !learnedToday ? withLesson(revised, lesson, day, 'clean') : revised;
  return {
    day,
    lessons: hifz.lessons,
    sessions: hifz.sessions,
    progress: hifz.at,
    /** Null if everything is learned. */
    lesson,
    learnedToday,
    due: revisionsDue(hifz, day),
    recent,
    /** How many lessons `recent` covers. */
    recentCount: hifz.lessons.filter((entry) => recent.some((portion) => overlap(entry, portion))).length,
    old: revisionToday(hifz, day, 'old'),
    status,
    /** Once today's lesson and revision are done. */
    tomorrow: {
      lesson: nextLesson(evening.lessons, plan),
      recent: revisionToday(evening, day + 1, 'recent'),
      old: revisionToday(evening, day + 1, 'old'),
    },
  };
}

export type HifzDay = ReturnType<typeof hifzDay>;
