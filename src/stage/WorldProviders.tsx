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
import { PausedClock } from '@/src/ui/PausedClock';
import { useTimer } from '@/src/ui/use-timer';
import type { StageModel } from './use-stage';
import type { WorldProviderProps } from './worlds';

type Props = PropsWithChildren<
  Pick<StageModel, 'pos' | 'kinds' | 'index'> & {
    kind: StageKind;
    /** Renders a moment after the first screen, or as soon as the user turns to it. */
    isDeferred?: boolean;
  }
>;

const FIRST_SCREEN_MS = 900;

/** Pauses the clock of a world that is off screen, so that it doesn't re-render. */
export function PauseWhenHidden({ pos, kinds, index: chosen, kind, isDeferred = false, children }: Props) {
  const [index, count] = [kinds.indexOf(kind), kinds.length];
  const [seen, setSeen] = useState(index === chosen);
  const [isWaiting, setWaiting] = useState(isDeferred && !seen);
  const later = useTimer();
  useEffect(() => {
    if (isDeferred) later.start(FIRST_SCREEN_MS, () => startTransition(() => setWaiting(false)));
  }, [isDeferred, later]);
  useAnimatedReaction(
    () => index >= 0 && stageAway(pos.value, index, count) < 1,
    (now, before) => {
      if (now !== before) scheduleOnRN(setSeen, now);
    },
    [index, count],
  );
  return <PausedClock paused={!seen}>{(seen || !isWaiting) && children}</PausedClock>;
}

/**
 * Nests the providers of all worlds. They stay mounted while their worlds are off the stage, so that the others keep
 * their state.
 */
export function WorldProviders({
  model,
  frame,
  children,
}: PropsWithChildren<Pick<WorldProviderProps, 'model' | 'frame'>>) {
  const clock = useContext(ClockContext);
  const { worlds, kinds, index, pos } = model;
  return (Object.keys(worlds) as StageKind[]).reduceRight<ReactNode>((inside, kind) => {
    const WorldProvider = worlds[kind]?.Provider;
    if (!WorldProvider) return inside;
    return (
      <PauseWhenHidden key={kind} pos={pos} kinds={kinds} index={index} kind={kind}>
        <WorldProvider
          model={model}
          frame={frame}
          onStage={kinds[index] === kind}
          inRotation={kinds.includes(kind)}
        >
          <ClockContext value={clock}>{inside}</ClockContext>
        </WorldProvider>
      </PauseWhenHidden>
    );
  }, children);
}
