import type { ReactElement } from 'react';

/** The widgets' names in app.json. */
export const WIDGETS = ['Prayers', 'Ayah', 'Tasbih'] as const;
export type WidgetName = (typeof WIDGETS)[number];
export type WidgetSize = { width: number; height: number };
export type DrawWidget = (name: WidgetName, size: WidgetSize) => ReactElement;

export type Widgets = {
  /**
   * Draws a widget whenever the phone asks, even while the app is closed. After a tap, `tapped` first gets the data of
   * the tapped part.
   */
  serve(draw: DrawWidget, tapped: (data: Record<string, unknown>) => void): void;
  /** Redraws all widgets on the home screen. */
  redraw(draw: DrawWidget): Promise<void>;
  /** Plans the next redraw. Replaces the planned one. */
  redrawAt(moment: Date): void;
};
