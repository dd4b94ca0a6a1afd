import { useCallback, useContext, useEffect, useMemo, useRef, useState } from 'react';
import type { Settings } from '@/core/document/document';
import { settingsField, subfield } from '@/core/document/settings-fields';
import type { StageKind } from '@/core/document/terms';
import { prayersAt } from '@/core/document/updaters';
import { type StageView, stageView } from '@/core/home/stage-view';
import { HOUR_MS } from '@/core/numbers';
import type { PrayerContext } from '@/core/prayer/context';
import { permissions } from '@/src/state/permissions';
import { device, person } from '@/src/state/records';
import { settings } from '@/src/state/settings';
import { useView } from '@/src/state/use-view';
import { useI18n } from '@/src/ui/i18n';
import { type Carousel, useCarousel } from './use-carousel';
import { type Worlds, WorldsContext } from './worlds';

/** The stage without what changes every minute. `viewAt` returns that as well. */
export type StageModel = Omit<StageView, 'view'> & {
  viewAt: (now: Date) => StageView & { context: PrayerContext };
  worlds: Worlds;
  carousel: Carousel;
  /** The carousel's position: whole at rest, and past both ends while it goes round. */
  pos: Carousel['pos'];
  turnNext: () => void;
  /** False for an hour after the falak's pictures failed to load. */
  falakOk: boolean;
  falakFailed: () => void;
};

const FALAK_PAUSE_MS = HOUR_MS;

/** Shows this world, and saves it for the next start. */
export const chooseWorld = (to: StageKind) =>
  settings.update((now) => subfield(settingsField('ambient'), 'stageMode').set(now, to));

/** Returns what the stage shows, and the carousel that turns it. */
export function useStage(): StageModel {
  const worlds = useContext(WorldsContext);
  const i18n = useI18n();
  const notificationsOn = permissions.use(({ notifications }) => notifications);
  const personRecords = person.use();
  const deviceRecords = device.use();
  const [falakOk, falakFailed] = usePause(FALAK_PAUSE_MS);

  const viewAt = useMemo(
    () =>
      cacheLatest((now, chosen) => {
        const context = prayersAt(now, chosen);
        const drawn = (Object.keys(worlds) as StageKind[]).filter((kind) => kind !== 'falak' || falakOk);
        const around = { person: personRecords, device: deviceRecords, notificationsOn, worlds: drawn };
        return { context, ...stageView(context, chosen, i18n, around) };
      }),
    [i18n, personRecords, deviceRecords, notificationsOn, worlds, falakOk],
  );
  const stage = useView(
    (now) => {
      const { context: _, view: __, ...lasting } = viewAt(now);
      return lasting;
    },
    [viewAt],
  );

  const carousel = useCarousel(stage.kinds, stage.index, chooseWorld);
  return useMemo(
    () => ({
      ...stage,
      viewAt,
      worlds,
      falakOk,
      falakFailed,
      carousel,
      pos: carousel.pos,
      turnNext: carousel.next,
    }),
    [stage, viewAt, worlds, carousel, falakOk, falakFailed],
  );
}

/** Makes a record once for all that ask at the same time, as long as the settings stay the same. */
function cacheLatest<Made>(make: (now: Date, chosen: Settings) => Made): (now: Date) => Made {
  let last: { now: Date; chosen: Settings; made: Made } | undefined;
  return (now) => {
    const chosen = settings.read();
    if (last?.now !== now || last.chosen !== chosen) last = { now, chosen, made: make(now, chosen) };
    return last.made;
  };
}

/** `ok` is true, except for a while after each call of `pause`. */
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
