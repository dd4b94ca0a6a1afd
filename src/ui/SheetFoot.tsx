import { createContext, type ReactNode, useContext, useLayoutEffect } from 'react';

export const SheetFootContext = createContext<(foot: ReactNode) => void>(() => undefined);

/** Sets the sheet's `footer` from inside of its body. */
export function SheetFoot({ children }: { children: ReactNode }) {
  const show = useContext(SheetFootContext);
  useLayoutEffect(() => show(children), [show, children]);
  useLayoutEffect(() => () => show(null), [show]);
  return null;
}
