import { requireOptionalNativeModule } from 'expo';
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
  redrawAt: (moment) => {
    try {
      clock?.redrawAt(Number(moment));
    } catch (error) {
      log('widgets-clock-failed', error);
    }
  },
} satisfies Widgets;

/** Null in a build without the app's own Android module, `modules/phone`: widgets then redraw every half hour. */
const clock = requireOptionalNativeModule<{ redrawAt(moment: number): void }>('VelmoWidgets');

/** Loaded on first use, so that a build without the library still starts. */
const kit = () => require('react-native-android-widget') as typeof import('react-native-android-widget');
