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

/** Whether a sheet or a dialog lies over the screens. */
export const isModalOpen = () => openModals.size > 0;

/** Closes all sheets and dialogs, which would cover a screen that opens now. */
export function closeModals() {
  for (const close of [...openModals].reverse()) close();
}
