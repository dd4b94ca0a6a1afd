/**
 * Scrolls a list once the phone has drawn its new layout. Android would do a scroll that comes with the layout before
 * it, and the list, which keeps its row in place by itself, would then move on by as much again.
 */
export function afterLayout(scroll: () => void) {
  requestAnimationFrame(() => requestAnimationFrame(scroll));
}
