import { createContext, type ReactNode, useContext, useLayoutEffect } from 'react';

export const SheetFooterContext = createContext<(foot: ReactNode) => void>(() => undefined);

/** Sets the sheet's `footer` from inside of its body. */
export function SheetFooter({ children }: { children: ReactNode }) {
  const show = useContext(SheetFooterContext);
  useLayoutEffect(() => show(children), [show, children]);
  useLayoutEffect(() => () => show(null), [show]);
  return null;
}
