import { useSyncExternalStore } from 'react';
import { Subscribers } from '@/core/subscribers';
import type { DialogOptions, OpenDialog, ShowDialog } from './dialog.types';

let asked: readonly OpenDialog[] = [];
const hosts = new Subscribers();

function change(next: readonly OpenDialog[]) {
  asked = next;
  hosts.notify();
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
export const useOpenDialog = (): OpenDialog | undefined => useSyncExternalStore(hosts.add, () => asked)[0];
