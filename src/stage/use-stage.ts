import { useCallback, useContext, useEffect, useMemo, useRef, useState } from 'react';
import type { StageKind } from '@/core/document/terms';
import { prayersAt } from '@/core/document/updaters';
import { type StageView, stageView } from '@/core/home/stage-view';
import type { PrayerContext } from '@/core/prayer/context';
import { useApp } from '@/src/state/AppProvider';
import { usePerson } from '@/src/state/RecordsSync';
import { once, useAt, useNow } from '@/src/ui/clock';
import { type Turning, useTurning } from './use-turning';
import { type Worlds, WorldsContext } from './worlds';

/** The stage as it stands for a while. What moves on with each minute is asked of `at`. */
export type StageModel = Omit<StageView, 'view'> & {
  at: (now: Date) => StageView & { context: PrayerContext };
  worlds: Worlds;
  turning: Turning;
  /** The carousel's position: whole at rest, and past both ends while it goes round. */
  pos: Turning['pos'];
  turnNext: () => void;
  /** False for an hour after the falak's pictures failed to come. */
  falakOk: boolean;
  falakFailed: () => void;
};

const FALAK_PAUSE_MS = 60 * 60_000;

/** The stage as the settings have it, and what turns it. */
export function useStage(): StageModel {
  const worlds = useContext(WorldsContext);
  const { settings, update, i18n, notificationsOn } = useApp();
  const { person, device } = usePerson();
  const [falakOk, falakFailed] = usePause(FALAK_PAUSE_MS);

  const at = useMemo(
    () =>
      once((now) => {
        const context = prayersAt(now, settings);
        const drawn = (Object.keys(worlds) as StageKind[]).filter((kind) => kind !== 'falak' || falakOk);
        const around = { person, device, notificationsOn, worlds: drawn };
        return { context, ...stageView(context, settings, i18n, around) };
      }),
    [settings, i18n, person, device, notificationsOn, worlds, falakOk],
  );
  const stage = useNow(
    useAt(
      (now) => {
        const { context: _, view: __, ...lasting } = at(now);
        return lasting;
      },
      [at],
    ),
  );

  const turning = useTurning(stage.kinds, stage.index, (stageMode) =>
    update((now) =>
      now.ambient.stageMode === stageMode ? now : { ...now, ambient: { ...now.ambient, stageMode } },
    ),
  );
  return useMemo(
    () => ({
      ...{ ...stage, at, worlds, falakOk, falakFailed },
      ...{ turning, pos: turning.pos, turnNext: turning.next },
    }),
    [stage, at, worlds, turning, falakOk, falakFailed],
  );
}

/** True, but for a while after each call of the function. */
function usePause(ms: number): [ok: boolean, pause: () => void] {
  const [ok, setOk] = useState(true);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);
  const pause = useCallback(() => {
    setOk(false);
    clearTimeout(timer.current);
    timer.current = setTimeout(() => setOk(true), ms);
  }, [ms]);
  return [ok, pause];
}
