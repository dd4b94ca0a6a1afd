import { useRef, useState } from 'react';
import type { RevisionMark } from '@/core/hifz/document';
import type { LessonKind } from '@/core/hifz/lesson-view';
import { weakestMark } from '@/core/hifz/records';
import { revisedSoFar, revisionDay } from '@/core/hifz/revision';
import { rangeLabel } from '@/core/hifz/texts';
import { dayNumberOf } from '@/core/prayer/civil-date';
import type { Portion } from '@/core/quran/units';
import { toast } from '@/src/state/toast';
import { useI18n } from '@/src/ui/i18n';
import { hapticMark } from '../haptic-mark';
import { hifz } from '../hifz';

type Marks = Partial<Record<number, RevisionMark>>;

/** Saves the result of a lesson: part by part if the app checks it, or at once if the user marks it. */
export function useMarking(kind: LessonKind, parts: readonly Portion[], begunAt: Date, onFinish: () => void) {
  const i18n = useI18n();
  const { t } = i18n;
  const [before] = useState(() =>
    kind === 'new' ? [] : revisedSoFar(hifz.read(), dayNumberOf(begunAt), kind, parts),
  );
  const [part, setPart] = useState(before.length);
  const [marks, setMarks] = useState<Marks>({ ...before });
  const [result, setResult] = useState<RevisionMark>('clean');
  const [overruled, setOverruled] = useState(false);
  /** The saved mark, and the day that has it. A new recitation chooses its day anew. */
  const kept = useRef<{ mark?: RevisionMark; day?: number }>({});

  /** False if it couldn't be saved. */
  const record = (mark: RevisionMark, now: Marks): boolean => {
    // A part that stumbled may have gone well since.
    if (mark === kept.current.mark && mark !== 'stumbled') return true;
    const open = parts.filter((_, at) => !now[at] || now[at] === 'stumbled');
    const stumbled = open.length > 0 ? open : parts;
    const day = kept.current.day ?? revisionDay(begunAt, new Date());
    const saved =
      kind === 'new'
        ? mark === 'stumbled' || hifz.learn(parts[0], mark)
        : hifz.revise(day, kind, mark, mark === 'stumbled' ? stumbled : [], dayNumberOf(begunAt));
    // A learned lesson stays learned, even if a later recitation stumbles.
    const staysLearned = kind === 'new' && mark === 'stumbled';
    if (saved) kept.current = { mark: staysLearned ? kept.current.mark : mark, day };
    else toast(t('settingsR3.saveFailed'));
    return saved;
  };
  const finish = (mark: RevisionMark) => {
    if (!record(mark, marks)) return;
    setResult(kind === 'new' && mark === 'stumbled' ? (kept.current.mark ?? mark) : mark);
    hapticMark(mark === 'stumbled' ? 'stall' : 'clean');
    onFinish();
  };
  const weakest = (now: Marks) => weakestMark(Object.values(now).filter((mark) => mark !== undefined));
  const following = parts[part + 1];
  const ticked = parts.flatMap((_, at) => (marks[at] && marks[at] !== 'stumbled' ? at : []));
  const firstOpen = parts.findIndex((_, at) => !marks[at]);
  return {
    part,
    marks,
    result,
    overruled,
    finish,
    ticked,
    /** Ticks a part as done well, or takes the tick back. */
    tick: (at: number) =>
      setMarks(({ [at]: _, ...rest }) => (ticked.includes(at) ? rest : { ...rest, [at]: 'clean' })),
    /** Goes to the first part that hasn't been marked. */
    goOn: () => setPart(Math.max(0, firstOpen)),
    report: (mark: RevisionMark) => {
      const now = { ...marks, [part]: mark };
      setMarks(now);
      kept.current.day = undefined;
      if (!following) record(weakest(now), now);
    },
    /** The button under a part's report, or null before there is one. */
    next: !marks[part]
      ? null
      : following
        ? { label: t('hifz.next', { range: rangeLabel(following, i18n) }), onPress: () => setPart(part + 1) }
        : {
            label: t(kind === 'new' ? 'hifzLesson.finish.new' : 'hifzLesson.finish.revision'),
            onPress: () => finish(weakest(marks)),
          },
    overrule: () => {
      setOverruled(true);
      finish('clean');
    },
    stumbled: weakest(marks) === 'stumbled',
  };
}
