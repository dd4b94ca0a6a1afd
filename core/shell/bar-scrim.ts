/** How far a list has been scrolled, and how much of it there is, in points. */
export type ScrollMetrics = { offsetY: number; viewportHeight: number; contentHeight: number };

const BAR_SCRIM_EPSILON = 1;

/** Whether a list has content hidden below what it shows, where the bars float. */
export function contentUnderBar(
  { offsetY, viewportHeight, contentHeight }: ScrollMetrics,
  epsilon = BAR_SCRIM_EPSILON,
): boolean {
  return viewportHeight > 0 && contentHeight - (Math.max(0, offsetY) + viewportHeight) > epsilon;
}

export const barSolid = (values: Iterable<boolean>): boolean => [...values].includes(true);
