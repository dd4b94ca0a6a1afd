import { createContext, type ReactNode, useContext, useLayoutEffect } from 'react';

export const SheetFootContext = createContext<(foot: ReactNode) => void>(() => undefined);

/** Inside a sheet's body: shows its children under the body, where they stay in sight, as the sheet's `footer` does. */
export function SheetFoot({ children }: { children: ReactNode }) {
  const show = useContext(SheetFootContext);
  useLayoutEffect(() => show(children), [show, children]);
  useLayoutEffect(() => () => show(null), [show]);
  return null;
}
