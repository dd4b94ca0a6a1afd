/** How much of a list fades at an edge, in px. The list needs as much padding, so that unscrolled content isn't dim. */
export const EDGE_FADE = 16;
