/** At once: in a browser the new layout stands already. */
export const afterLayout = (scroll: () => void) => scroll();
