import {
  type PropsWithChildren,
  type ReactNode,
  startTransition,
  useContext,
  useEffect,
  useState,
} from 'react';
import { useAnimatedReaction } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import type { StageKind } from '@/core/document/terms';
import { stageAway } from '@/core/stage/turn';
import { ClockContext } from '@/src/ui/clock';
import { RestingClock } from '@/src/ui/RestingClock';
import { useTimer } from '@/src/ui/use-timer';
import type { StageModel } from './use-stage';
import type { WorldProviderProps } from './worlds';

type Props = PropsWithChildren<
  Pick<StageModel, 'pos' | 'kinds' | 'index'> & {
    kind: StageKind;
    /** Not needed for the first screen: it is drawn a little later, or when it is turned to. */
    isDeferred?: boolean;
  }
>;

const FIRST_SCREEN_MS = 900;

/** Time passes for a world only while a part of it can be seen: one that is turned away costs nothing. */
export function PauseWhenHidden({ pos, kinds, index: chosen, kind, isDeferred = false, children }: Props) {
  const [index, count] = [kinds.indexOf(kind), kinds.length];
  const [seen, setSeen] = useState(index === chosen);
  const [awaited, setAwaited] = useState(isDeferred && !seen);
  const later = useTimer();
  useEffect(() => {
    if (isDeferred) later.start(FIRST_SCREEN_MS, () => startTransition(() => setAwaited(false)));
  }, [isDeferred, later]);
  useAnimatedReaction(
    () => index >= 0 && stageAway(pos.value, index, count) < 1,
    (now, before) => {
      if (now !== before) scheduleOnRN(setSeen, now);
    },
    [index, count],
  );
  return <RestingClock resting={!seen}>{(seen || !awaited) && children}</RestingClock>;
}

/** Holds what the worlds' layers share. Each stays in its place, also while its world is off the stage. */
export function WorldProviders({
  model,
  frame,
  children,
}: PropsWithChildren<Pick<WorldProviderProps, 'model' | 'frame'>>) {
  const clock = useContext(ClockContext);
  const { worlds, kinds, index, pos } = model;
  return (Object.keys(worlds) as StageKind[]).reduceRight<ReactNode>((inside, kind) => {
    const Holder = worlds[kind]?.Provider;
    if (!Holder) return inside;
    return (
      <PauseWhenHidden key={kind} pos={pos} kinds={kinds} index={index} kind={kind}>
        <Holder model={model} frame={frame} onStage={kinds[index] === kind} inRotation={kinds.includes(kind)}>
          <ClockContext value={clock}>{inside}</ClockContext>
        </Holder>
      </PauseWhenHidden>
    );
  }, children);
}
