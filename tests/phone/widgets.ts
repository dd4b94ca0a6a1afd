import type { Device } from './device';

type Tree = {
  props: { text?: string; accessibilityLabel?: string; clickAction?: string; clickActionData?: object };
  children?: Tree[];
};
type Name = 'Prayers' | 'Ayah' | 'Tasbih';

/** How often Android asks for widgets, as app.json wants it. */
const UPDATES_EVERY_MS = 1_800_000;
const SIZE = { width: 320, height: 180 };

/**
 * The widgets on the home screen. Android keeps what the app has drawn last, and runs a task of the app for a new drawing
 * and for most taps (`RNWidgetProvider.java`). `VelmoWidgets` of `modules/phone` asks for one at a given time.
 */
export function makeWidgets(device: Device) {
  const { clock, whenAwake } = device;
  const drawn = new Map<string, Tree>();
  let cancelRedraw = () => {};
  let cancelUpdates = () => {};

  const run = (widgetName: string, widgetAction: string, more: object = {}) => {
    const news = { widgetName, widgetId: 1, ...SIZE, screenInfo: {}, widgetAction, ...more };
    device.app.runTask('RNWidgetBackgroundTask', news, 30_000);
  };
  const update = () => {
    for (const name of drawn.keys()) run(name, 'WIDGET_UPDATE');
  };
  const turbo = () => ({
    AndroidWidget: {
      getWidgetInfo: async (widgetName: string) =>
        drawn.has(widgetName) ? [{ widgetName, widgetId: 1, ...SIZE, screenInfo: {} }] : [],
      drawWidgetById: ({ light }: { light: Tree }, name: string) => void drawn.set(name, light),
    },
  });
  const redrawAt = (moment: number) => {
    cancelRedraw();
    if (drawn.size > 0) cancelRedraw = clock.after(moment - clock.now(), () => whenAwake(update));
  };

  const startUpdates = () => {
    cancelUpdates();
    cancelUpdates = clock.every(UPDATES_EVERY_MS, () => whenAwake(update));
  };
  const turnOff = () => {
    cancelRedraw();
    cancelUpdates();
  };
  const unlock = () => {
    startUpdates();
    update();
  };

  const controls = {
    /** Puts a widget on the home screen. */
    addWidget(name: Name) {
      startUpdates();
      drawn.set(name, { props: {} });
      run(name, 'WIDGET_ADDED');
    },
    /** What a screen reader says of a widget, and its texts. */
    readWidget: (name: Name) => textsOf(drawn.get(name)).join(' ').replaceAll('\u00a0', ' '),
    tapWidget(name: Name) {
      const { clickAction, clickActionData = {} } = drawn.get(name)?.props ?? {};
      if (clickAction === 'OPEN_URI') device.app.open((clickActionData as { uri: string }).uri);
      else run(name, 'WIDGET_CLICK', { clickAction, clickActionData: JSON.stringify(clickActionData) });
    },
  };
  return { turbo, turnOff, unlock, redrawAt, controls };
}

const textsOf = (tree?: Tree): string[] =>
  tree
    ? [
        tree.props.accessibilityLabel ?? [],
        tree.props.text ?? [],
        ...(tree.children ?? []).map(textsOf),
      ].flat(2)
    : [];
