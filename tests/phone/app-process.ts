import type { Device, Facility } from './device';
import { runApp } from './engine';
import { Screen, WINDOW } from './screen';

type Registry = {
  runApplication(name: string, parameters: object): void;
  startHeadlessTask(id: number, name: string, news: object): void;
};

/** The app's process: Android starts it with a window or for a task only, and ends it when it needs the memory. */
export class AppProcess {
  /** What the app draws. */
  screen: Screen;
  private call: ReturnType<typeof runApp> = () => undefined as never;
  private windows = 0;

  constructor(
    private readonly device: Device,
    private readonly parts: readonly Facility[],
  ) {
    this.screen = new Screen(device.clock);
  }

  start(hasWindow: boolean) {
    const { device } = this;
    const made = (kind: keyof Facility) =>
      Object.assign({}, ...this.parts.map((part) => part[kind]?.() ?? {}));
    this.screen = new Screen(device.clock);
    device.isAway = !hasWindow;
    const turbo = { ...reactModules(device), ...this.screen.modules, ...made('turbo') };
    this.call = runApp(device, this.screen, { expo: made('expo'), turbo });
    device.emit = (event, news) =>
      this.call<{ emit(event: string, news: object): void }>('RCTDeviceEventEmitter').emit(event, news);
    if (hasWindow) this.openWindow();
  }

  private openWindow() {
    this.windows += 1;
    const parameters = { rootTag: this.windows * 10 + 1, initialProps: {}, fabric: true };
    this.call<Registry>('AppRegistry').runApplication('main', parameters);
  }

  /** Runs a background task that a library has registered. */
  runTask(name: string, news: object) {
    this.call<Registry>('AppRegistry').startHeadlessTask(1, name, news);
  }
}

/** React Native's own modules. */
function reactModules({ clock, problem, isAway }: Device) {
  const window = { width: WINDOW.width, height: WINDOW.height, scale: 3, fontScale: 1 };
  const constants = {
    PlatformConstants: { Version: 34, reactNativeVersion: { major: 0, minor: 86 } },
    DeviceInfo: { Dimensions: { window, screen: window } },
    AppState: { initialAppState: isAway ? 'background' : 'active' },
    SourceCode: {},
    StatusBarManager: {},
    I18nManager: {},
  };
  return {
    ...Object.fromEntries(
      Object.entries(constants).map(([name, own]) => [name, { getConstants: () => own }]),
    ),
    IntentAndroid: { getInitialURL: async () => null },
    NativeMicrotasksCxx: { queueMicrotask },
    NativePerformanceCxx: { now: clock.uptime },
    ExceptionsManager: { reportException: ({ message }: { message: string }) => problem(message) },
  };
}
