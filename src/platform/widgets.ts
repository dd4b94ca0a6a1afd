import { log } from '@/core/document/log';
import { WIDGETS, type WidgetName, type Widgets } from './widgets.types';

export const widgets = {
  serve: (draw, tapped) => {
    try {
      kit().registerWidgetTaskHandler(async ({ widgetInfo, widgetAction, clickActionData, renderWidget }) => {
        if (widgetAction === 'WIDGET_CLICK') tapped(clickActionData ?? {});
        renderWidget(draw(widgetInfo.widgetName as WidgetName, widgetInfo));
      });
    } catch (error) {
      log('widgets-missing', error);
    }
  },
  redraw: async (draw) => {
    const { requestWidgetUpdate } = kit();
    const each = (widgetName: WidgetName) =>
      requestWidgetUpdate({ widgetName, renderWidget: (info) => draw(widgetName, info) });
    await Promise.all(WIDGETS.map(each));
  },
} satisfies Widgets;

/** Loaded when it is first asked, so that a build without it still starts. */
const kit = () => require('react-native-android-widget') as typeof import('react-native-android-widget');
