import { type Portion, portionAyahs } from '@/core/quran/units';
import type { TextKey } from '@/core/text/en';
import type { I18n } from '@/core/text/i18n';
import type { RevisionKind, RevisionMark } from './document';
import { lessonMinutes } from './lessons';
import { ayahsIn } from './portions';
import { rangeLabel } from './texts';

// Texts above a lesson and at its end.

export type LessonKind = 'new' | RevisionKind;

/** Reads the kind from a route. Whatever isn't a revision is the new lesson. */
export const lessonKind = (kind?: string): LessonKind => (kind === 'recent' || kind === 'old' ? kind : 'new');

export const LESSON_STEPS = ['read', 'ayahs', 'join', 'whole', 'recite', 'done'] as const;

type LessonHead = {
  kind: LessonKind;
  parts: readonly Portion[];
  /** Index of the part that is being recited, or null for all of them. */
  part: number | null;
};

export function lessonHead({ kind, parts, part }: LessonHead, i18n: I18n) {
  const { t, number, count } = i18n;
  const [lesson] = parts;
  if (!lesson) return { title: t('hifz.title') };
  const ayahs = count('ayah', portionAyahs(parts));
  if (kind === 'new')
    return { title: rangeLabel(lesson, i18n), subtitle: t('hifzLesson.sub.new', { ayahs }) };
  const title = t(`hifzLesson.title.${kind}`);
  if (part === null || parts.length < 2) {
    const portions = count('portion', parts.length);
    return { title, subtitle: t('hifzLesson.sub.revision', { portions, ayahs }) };
  }
  const range = rangeLabel(parts[part], i18n);
  const place = { n: number(part + 1), of: number(parts.length), range };
  return { title, subtitle: t('hifzLesson.sub.part', place) };
}

type Done = {
  kind: LessonKind;
  parts: readonly Portion[];
  mark: RevisionMark;
  /** The user corrected the app's mark. */
  overruled: boolean;
  /** The next lesson. */
  next: Portion | null;
  repeats: number;
};

export function doneView({ kind, parts, mark, overruled, next, repeats }: Done, i18n: I18n) {
  const { t, count, number } = i18n;
  const what = kind === 'new' ? rangeLabel(parts[0], i18n) : count('ayah', portionAyahs(parts));
  const word = t(overruled ? 'hifzR2.word.self' : `hifzLesson.word.${mark}`);
  const line = `${what} · ${word}`;
  const row = (name: TextKey, detail: TextKey) => ({ name: t(name), detail: t(detail) });
  const stumbled = mark === 'stumbled';
  if (kind !== 'new') {
    const rows = [row('hifzLesson.done.marked', stumbled ? 'hifzR2.done.tomorrow' : 'hifzLesson.done.onDay')];
    const title = t(stumbled ? 'hifzLesson.done.again' : 'hifzLesson.done.revision');
    return { again: stumbled, title, line, rows };
  }
  if (stumbled) {
    const rows = [row('hifzLesson.done.stays', 'hifzLesson.done.stays.detail')];
    return { again: true, title: t('hifzLesson.done.again'), line, rows };
  }
  const rows = [row('hifzLesson.done.recent', 'hifzLesson.done.recent.detail')];
  if (next)
    rows.push({
      name: t('hifzLesson.done.next', { range: rangeLabel(next, i18n) }),
      detail: t('hifzLesson.done.next.detail', {
        ayahs: count('ayah', ayahsIn(next)),
        minutes: number(lessonMinutes(next, repeats)),
      }),
    });
  return { again: false, title: t('hifzLesson.done.new'), line, rows };
}
