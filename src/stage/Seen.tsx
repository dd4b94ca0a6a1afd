import { type PropsWithChildren, type ReactNode, useContext, useState } from 'react';
import { useAnimatedReaction } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import type { StageKind } from '@/core/document/terms';
import { stageAway } from '@/core/stage/turn';
import { ClockContext } from '@/src/ui/clock';
import { RestingClock } from '@/src/ui/RestingClock';
import type { StageModel } from './use-stage';
import type { AroundProps } from './worlds';

type Turning = Pick<StageModel, 'pos' | 'kinds'>;

/** Time passes for a world only while a part of it can be seen: one that is turned away costs nothing. */
export function Seen({ pos, kinds, kind, children }: PropsWithChildren<Turning & { kind: StageKind }>) {
  const [index, count] = [kinds.indexOf(kind), kinds.length];
  const [seen, setSeen] = useState(true);
  useAnimatedReaction(
    () => index >= 0 && stageAway(pos.value, index, count) < 1,
    (now, before) => {
      if (now !== before) scheduleOnRN(setSeen, now);
    },
    [index, count],
  );
  return <RestingClock resting={!seen}>{children}</RestingClock>;
}

/** Holds what the worlds' layers share. Each stays in its place, also while its world is off the stage. */
export function Around({ model, frame, children }: PropsWithChildren<Pick<AroundProps, 'model' | 'frame'>>) {
  const clock = useContext(ClockContext);
  const { worlds, kinds, index, pos } = model;
  return (Object.keys(worlds) as StageKind[]).reduceRight<ReactNode>((inside, kind) => {
    const Holder = worlds[kind]?.Around;
    if (!Holder) return inside;
    return (
      <Seen key={kind} pos={pos} kinds={kinds} kind={kind}>
        <Holder model={model} frame={frame} onStage={kinds[index] === kind} kept={kinds.includes(kind)}>
          <ClockContext value={clock}>{inside}</ClockContext>
        </Holder>
      </Seen>
    );
  }, children);
}
