/** Friday, March 20, 2026 */
export const LONG_DATE = { weekday: 'long', month: 'long', day: 'numeric', year: 'numeric' } as const;
/** Fri, Mar 20 */
export const SHORT_DATE = { weekday: 'short', month: 'short', day: 'numeric' } as const;
/** Mar 20 */
export const MONTH_DAY = { month: 'short', day: 'numeric' } as const;
