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

/** The open question, if any. Further ones wait for their turn. */
export const useAsked = (): Asked | undefined => useSyncExternalStore(subscribe, () => asked)[0];

const subscribe = (draw: () => void) => {
  hosts.add(draw);
  return () => hosts.delete(draw);
};
