import { useEffect, useState } from 'react';

const SETTLES_MS = 350;

/**
 * Whether buttons have stood for a moment; `what` changes with them. Before that they take no press: the second tap of
 * a double one would hit what came in the first one's place.
 */
export function useSettled(what: string): boolean {
  const [settled, setSettled] = useState<string>();
  useEffect(() => {
    const soon = setTimeout(() => setSettled(what), SETTLES_MS);
    return () => clearTimeout(soon);
  }, [what]);
  return settled === what;
}
