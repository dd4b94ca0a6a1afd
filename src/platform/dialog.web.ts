import { useSyncExternalStore } from 'react';
import type { DialogOptions, OpenDialog, ShowDialog } from './dialog.types';

let asked: readonly OpenDialog[] = [];
const hosts = new Set<() => void>();

function change(next: readonly OpenDialog[]) {
  asked = next;
  for (const draw of hosts) draw();
}

export const showDialog = (<Answer extends string>(question: DialogOptions<Answer>) =>
  new Promise<Answer | null>((answer) => {
    const mine: OpenDialog = {
      ...question,
      settle: (given) => {
        change(asked.filter((each) => each !== mine));
        answer(given as Answer | null);
      },
    };
    change([...asked, mine]);
  })) satisfies ShowDialog;

/** The open question, if any. Further ones wait for their turn. */
export const useOpenDialog = (): OpenDialog | undefined => useSyncExternalStore(subscribe, () => asked)[0];

const subscribe = (draw: () => void) => {
  hosts.add(draw);
  return () => hosts.delete(draw);
};
