import type { HifzState } from './document';
import { type LessonPlan, nextLesson } from './lessons';
import { withLesson } from './log';
import { overlap } from './portions';
import { revisionStatus, revisionsDue, revisionToday } from './revision';

/** What there is to learn and to revise on a day, and what the next one brings. */
export function hifzDay(hifz: HifzState, day: number, plan: LessonPlan) {
  const lesson = nextLesson(hifz.lessons, plan);
  const learnedToday = hifz.lessons.some((entry) => entry.mark !== 'known' && entry.day === day);
  const recent = revisionToday(hifz, day, 'recent');
  const evening = lesson && !learnedToday ? withLesson(hifz, lesson, day, 'clean') : hifz;
  return {
    day,
    lessons: hifz.lessons,
    sessions: hifz.sessions,
    progress: hifz.at,
    /** Null when everything is learned. */
    lesson,
    learnedToday,
    due: revisionsDue(hifz, day),
    recent,
    /** The lessons that it goes over. */
    recentCount: hifz.lessons.filter((entry) => recent.some((portion) => overlap(entry, portion))).length,
    old: revisionToday(hifz, day, 'old'),
    status: { recent: revisionStatus(hifz, day, 'recent'), old: revisionStatus(hifz, day, 'old') },
    /** After today's lesson. */
    tomorrow: {
      lesson: nextLesson(evening.lessons, plan),
      recent: revisionToday(evening, day + 1, 'recent'),
      old: revisionToday(evening, day + 1, 'old'),
    },
  };
}

export type HifzDay = ReturnType<typeof hifzDay>;
