import { useEffect, useState } from 'react';

const SETTLES_MS = 350;

/**
 * False for a moment after `what` has changed. Disable the new buttons meanwhile, since the second tap of a double tap
 * would hit them.
 */
export function useDoubleTapGuard(what: string): boolean {
  const [settled, setSettled] = useState<string>();
  useEffect(() => {
    const soon = setTimeout(() => setSettled(what), SETTLES_MS);
    return () => clearTimeout(soon);
  }, [what]);
  return settled === what;
}
