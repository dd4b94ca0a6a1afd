import type { ReactElement } from 'react';

/** The widgets of the home screen, by their names in app.json. */
export const WIDGETS = ['Prayers', 'Ayah', 'Tasbih'] as const;
export type WidgetName = (typeof WIDGETS)[number];
export type WidgetSize = { width: number; height: number };
export type DrawWidget = (name: WidgetName, size: WidgetSize) => ReactElement;

export type Widgets = {
  /**
   * Draws a widget whenever the phone asks for it, also while the app is closed. `tapped` hears of a tap before that,
   * with the data of the part that was tapped.
   */
  serve(draw: DrawWidget, tapped: (data: Record<string, unknown>) => void): void;
  /** Draws all widgets that stand on the home screen anew. */
  redraw(draw: DrawWidget): Promise<void>;
  /** Has the phone ask for them again at a moment, in the place of the one named before. */
  redrawAt(moment: Date): void;
};
