import { useSyncExternalStore } from 'react';
import type { Ask, Asked, Question } from './dialog.types';

let asked: readonly Asked[] = [];
const hosts = new Set<() => void>();

function change(next: readonly Asked[]) {
  asked = next;
  for (const draw of hosts) draw();
}

export const ask = (<Answer extends string>(question: Question<Answer>) =>
  new Promise<Answer | null>((answer) => {
    const mine: Asked = {
      ...question,
      settle: (given) => {
        change(asked.filter((each) => each !== mine));
        answer(given as Answer | null);
      },
    };
    change([...asked, mine]);
  })) satisfies Ask;

/** The question that waits for its answer, if any: one after another. */
export const useAsked = (): Asked | undefined => useSyncExternalStore(subscribe, () => asked)[0];

const subscribe = (draw: () => void) => {
  hosts.add(draw);
  return () => hosts.delete(draw);
};
