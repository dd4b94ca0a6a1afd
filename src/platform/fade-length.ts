/** How much of a list fades at an edge, in px. Its content keeps as much free there, so that nothing is dim at rest. */
export const FADE = 16;
