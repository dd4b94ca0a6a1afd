import { useEffect, useEffectEvent } from 'react';

const openModals = new Set<() => void>();

/** Lets `closeModals` close this layer, too. */
export function useOpenModal(onLink: () => void) {
  const close = useEffectEvent(onLink);
  useEffect(() => {
    const mine = () => close();
    openModals.add(mine);
    return () => {
      openModals.delete(mine);
    };
  }, []);
}

/** Closes all sheets and dialogs, which would cover a screen that opens now. */
export function closeModals() {
  for (const close of [...openModals].reverse()) close();
}
