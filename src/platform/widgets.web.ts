import type { Widgets } from './widgets.types';

export const widgets = {
  serve: () => {},
  redraw: async () => {},
  redrawAt: () => {},
} satisfies Widgets;
