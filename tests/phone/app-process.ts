import app from '@/app.json';
import type { Device, Facility } from './device';
import { runApp } from './engine';
import { Native } from './native';
import { Screen } from './screen';
import { DENSITY } from './screen/text';

type Registry = {
  runApplication(name: string, parameters: object): void;
  startHeadlessTask(id: number, name: string, news: object): void;
};

/** How long the app's code takes to load. Notices that fall due in the meantime are lost if a window is opening. */
const LOADING_MS = 1500;
/** Whether the build has the plugin by which the app's window takes the latest link. */
const KEEPS_LATEST_LINK = app.expo.plugins.includes('./tools/with-latest-link.cjs');

/**
 * The app's process: Android starts it with a window or for a task only, and ends it when it needs the memory. It then
 * opens the window with the link of its first start again, and hands over the tapped one before the app's code has loaded
 * (`ReactHostImpl.kt`: `onNewIntent`).
 */
export class AppProcess {
  /** What the app draws. */
  screen: Screen;
  isRunning = false;
  hasWindow = false;
  private call: ReturnType<typeof runApp> = () => undefined as never;
  private modules: object[] = [];
  /** What waits for the app's code. */
  private toDo: (() => void)[] = [];
  private cancelLoading = () => {};
  private root = 1;
  private lastTask = 0;
  /** The link that the app finds when its code has loaded. */
  private link: string | null = null;
  /** The link of the window's first start. Undefined if Android keeps no window. */
  private firstLink: string | null | undefined;
  private askedForLink: (() => void)[] = [];

  constructor(
    private readonly device: Device,
    private readonly parts: readonly Facility[],
  ) {
    this.screen = new Screen(device);
    device.app = this;
  }

  /** Starts the phone with the app open, or with only its code loaded. */
  start(hasWindow: boolean) {
    if (!hasWindow) this.device.leave();
    this.load();
    if (hasWindow) this.open();
  }

  private load() {
    const { device } = this;
    const made = (kind: 'expo' | 'turbo') => {
      const modules: Record<string, object> = {};
      for (const part of this.parts)
        for (const [name, own] of Object.entries(part[kind]?.() ?? {}))
          modules[name] = modules[name] ? Object.assign(modules[name], own) : own;
      return modules;
    };
    const expo = made('expo');
    this.modules = Object.values(expo);
    this.screen = new Screen(device);
    const turbo = { ...this.reactModules(), ...this.screen.modules, ...made('turbo') };
    this.call = runApp(device, this.screen, { expo, turbo, reload: this.reload });
    this.isRunning = true;
    device.emit = (event, news) =>
      this.call<{ emit(event: string, news: unknown): void }>('RCTDeviceEventEmitter').emit(event, news);
  }

  /** Runs work in the app's code, which Android first loads if it has ended the app. */
  whenLoaded(work: () => void) {
    if (this.isRunning) return work();
    this.toDo.push(work);
    if (this.toDo.length > 1) return;
    this.cancelLoading = this.device.clock.after(LOADING_MS, () => {
      this.load();
      for (const each of this.toDo.splice(0)) each();
    });
  }

  /** Opens the app by its icon, or by a link. */
  open(link: string | null = null) {
    const { device } = this;
    if (link) device.emit('url', { url: link });
    if (this.firstLink === undefined) this.firstLink = link;
    this.link = KEEPS_LATEST_LINK ? link : this.firstLink;
    if (!this.hasWindow) this.openWindow();
    if (device.isAway) device.come();
    for (const answer of this.askedForLink.splice(0)) answer();
  }

  private openWindow() {
    this.hasWindow = true;
    this.root += 10;
    const parameters = { rootTag: this.root, initialProps: {}, fabric: true };
    this.whenLoaded(() => this.call<Registry>('AppRegistry').runApplication('main', parameters));
  }

  /** Closes the window, as Back did before Android 12. The code runs on. */
  closeWindow() {
    this.device.leave();
    this.call<(root: number) => void>('RN$stopSurface')(this.root);
    this.hasWindow = false;
    this.firstLink = undefined;
  }

  /** Ends the app in the background, as Android does when it needs the memory. */
  end() {
    if (!this.device.isAway) this.device.leave();
    this.unload(true);
    this.hasWindow = false;
  }

  /** Ends the app's code, which its process may outlive. */
  unload(withProcess = false) {
    const { device } = this;
    this.isRunning = false;
    this.cancelLoading();
    this.toDo = [];
    this.askedForLink = [];
    device.endTasks();
    device.clock.endApp();
    device.emit = () => {};
    for (const module of this.modules) if (module instanceof Native) module.forgetListeners();
    for (const part of this.parts) part.end?.(withProcess);
    this.screen.layout.end();
    this.screen = new Screen(device);
  }

  /**
   * Loads the code anew. Refused without a window (`CoreModule.kt`: `reloadAppAsync`). React Native then takes the app for
   * an open one (`ReactHostImpl.kt`: `isReloading`).
   */
  private reload = async () => {
    const { device } = this;
    if (!this.hasWindow) throw new Error('The current activity is no longer available');
    this.unload();
    device.isTakenForOpen = device.isAway;
    this.openWindow();
  };

  /** Turns the phone off. What is due in the meantime doesn't come. */
  turnOff() {
    this.end();
    this.device.stopWaiting();
    this.firstLink = undefined;
    for (const part of this.parts) part.turnOff?.();
  }

  /** Unlocks the phone after it was turned on. */
  unlock() {
    for (const part of this.parts) part.unlock?.();
  }

  /** Runs a background task that a library has registered, for some time at most. */
  runTask(name: string, news: object, longestMs = 60_000) {
    this.whenLoaded(() => {
      this.lastTask += 1;
      const id = this.lastTask;
      this.device.keepTimers(`${id}`, true);
      this.device.clock.after(longestMs, () => this.finishTask(id));
      this.call<Registry>('AppRegistry').startHeadlessTask(id, name, news);
    });
  }

  private finishTask = (id: number) => this.device.keepTimers(`${id}`, false);

  /** React Native's own modules. */
  private reactModules() {
    const { clock, problem, isAway, isTakenForOpen, look } = this.device;
    const [width, height] = look.size;
    const window = { width, height, scale: DENSITY, fontScale: Math.fround(look.textSize) }; // 1.3 as 1.2999…
    const constants = {
      PlatformConstants: { Version: 34, reactNativeVersion: { major: 0, minor: 86 } },
      DeviceInfo: { Dimensions: { window, screen: window } },
      AppState: { initialAppState: isAway && !isTakenForOpen ? 'background' : 'active' },
      SourceCode: {},
      StatusBarManager: {},
      I18nManager: {},
    };
    const getInitialURL = async () => {
      const { device } = this;
      if (device.isAway && !device.isTakenForOpen)
        await new Promise<void>((opened) => this.askedForLink.push(opened));
      return this.link;
    };
    return {
      ...Object.fromEntries(
        Object.entries(constants).map(([name, own]) => [name, { getConstants: () => own }]),
      ),
      IntentAndroid: { getInitialURL, openSettings: async () => this.device.leave() },
      HeadlessJsTaskSupport: { notifyTaskFinished: this.finishTask, notifyTaskRetry: async () => false },
      NativeMicrotasksCxx: { queueMicrotask },
      NativePerformanceCxx: { now: clock.uptime },
      ExceptionsManager: { reportException: ({ message }: { message: string }) => problem(message) },
    };
  }
}
