import { useCallback, useContext, useEffect, useMemo, useRef, useState } from 'react';
import type { Settings } from '@/core/document/document';
import { at, part } from '@/core/document/parts';
import type { StageKind } from '@/core/document/terms';
import { prayersAt } from '@/core/document/updaters';
import { type StageView, stageView } from '@/core/home/stage-view';
import { HOUR_MS } from '@/core/numbers';
import type { PrayerContext } from '@/core/prayer/context';
import { allowed } from '@/src/state/allowed';
import { device, person } from '@/src/state/records';
import { settings } from '@/src/state/settings';
import { useView } from '@/src/state/use-view';
import { useI18n } from '@/src/ui/i18n';
import { type Turning, useTurning } from './use-turning';
import { type Worlds, WorldsContext } from './worlds';

/** The stage as it stands for a while. What moves on with each minute is asked of `at`. */
export type StageModel = Omit<StageView, 'view' | 'eff'> & {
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

const FALAK_PAUSE_MS = HOUR_MS;

/** Leaves the stage at this world, also for the next start. */
export const turnStage = (to: StageKind) =>
  settings.update((now) => at(part('ambient'), 'stageMode').set(now, to));

/** The stage as the settings have it, and what turns it. */
export function useStage(): StageModel {
  const worlds = useContext(WorldsContext);
  const i18n = useI18n();
  const notificationsOn = allowed.use(({ notifications }) => notifications);
  const ofPerson = person.use();
  const ofDevice = device.use();
  const [falakOk, falakFailed] = usePause(FALAK_PAUSE_MS);

  const at = useMemo(
    () =>
      onceAt((now, chosen) => {
        const context = prayersAt(now, chosen);
        const drawn = (Object.keys(worlds) as StageKind[]).filter((kind) => kind !== 'falak' || falakOk);
        const around = { person: ofPerson, device: ofDevice, notificationsOn, worlds: drawn };
        return { context, ...stageView(context, chosen, i18n, around) };
      }),
    [i18n, ofPerson, ofDevice, notificationsOn, worlds, falakOk],
  );
  const stage = useView(
    (now) => {
      const { context: _, view: __, eff: ___, ...lasting } = at(now);
      return lasting;
    },
    [at],
  );

  const turning = useTurning(stage.kinds, stage.index, turnStage);
  return useMemo(
    () => ({
      ...stage,
      at,
      worlds,
      falakOk,
      falakFailed,
      turning,
      pos: turning.pos,
      turnNext: turning.next,
    }),
    [stage, at, worlds, turning, falakOk, falakFailed],
  );
}

/** Works out a record once for all that ask for it at one time, with the settings of that moment. */
function onceAt<Made>(make: (now: Date, chosen: Settings) => Made): (now: Date) => Made {
  let last: { now: Date; chosen: Settings; made: Made } | undefined;
  return (now) => {
    const chosen = settings.read();
    if (last?.now !== now || last.chosen !== chosen) last = { now, chosen, made: make(now, chosen) };
    return last.made;
  };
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
