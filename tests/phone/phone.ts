/**
 * A simulated phone without a display: runs the app's Android build with simulated native modules, and returns the
 * views that it renders. Tests the code that doesn't run in the browser.
 *
 *     const phone = await startPhone({ stored, services });
 *     await phone.go('surah/18');
 *     await phone.tap('dock.play');
 */
import { existsSync, mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { format } from 'node:util';
import { createContext, Script } from 'node:vm';
import { moveDates, setClock } from '../kit';
import { MISSING, modulesOf, type Notice, Phone, type Shared, turboModulesOf } from './modules';
import { OwnModules } from './own-modules';
import { anything, Screen, type View } from './screen';

type Start = {
  stored?: Record<string, unknown>;
  services: string;
  /** Whether the build has the app's own Android modules. */
  withOwn?: boolean;
  /** Whether the phone starts the app only for a background task, without a screen. */
  closed?: boolean;
};

export async function startPhone({ stored = {}, services, withOwn = true, closed = false }: Start) {
  const folder = mkdtempSync(join(tmpdir(), 'velmo-phone-'));
  const texts = Object.entries(stored).map(
    ([key, value]) => [key, typeof value === 'string' ? value : JSON.stringify(value)] as const,
  );
  const phone = new Phone(folder, new Map(texts), services);
  const screen = new Screen();
  const problems: string[] = [];
  const { timers, stopTimers } = ownTimers((error) => problems.push(format(error)));
  const callable = new Map<string, () => unknown>();

  const { expo, own } = expoOf(phone, withOwn);
  const turbo = modulesByName({
    ...turboModulesOf(phone, closed, (problem) => problems.push(problem)),
    NativeDOMCxx: screen.places,
    RNViewShot: { captureRef: screen.takePicture },
  });
  const world: Record<string, unknown> = {
    ...timers,
    TextEncoder,
    atob,
    btoa,
    console: {
      ...console,
      log() {},
      info() {},
      warn() {},
      error: (...said: unknown[]) => problems.push(format(...said)),
    },
    __DEV__: false,
    RN$Bridgeless: true,
    RN$registerCallableModule: (name: string, make: () => unknown) => callable.set(name, make),
    RN$LegacyInterop_UIManager_getConstants: () => anything({ ViewManagerNames: [] }),
    __turboModuleProxy: turbo,
    nativeModuleProxy: new Proxy({}, { get: (_, name) => turbo(name) }),
    nativeFabricUIManager: screen.manager,
    checkWorklet: (worklet: Worklet) => problems.push(...strangersIn(worklet)),
    __reanimatedModuleProxy: anything({ getStaticFeatureFlag: () => false, getSettledUpdates: () => [] }),
    expo,
  };
  const context = createContext(Object.assign(world, { global: world, window: world, self: world }));
  new Script(LACKING.map((name) => `delete ${name};`).join('')).runInContext(context);
  new Script(`(${moveDates})(${setClock()})`).runInContext(context);
  appScript().runInContext(context);

  if (problems.length > 0) throw new Error(problems.join('\n'));

  const call = <Module>(name: string) => callable.get(name)?.() as Module;
  const registry = call<{
    runApplication(name: string, parameters: object): void;
    startHeadlessTask(id: number, name: string, news: object): void;
  }>('AppRegistry');
  if (!closed) registry.runApplication('main', { rootTag: 1, initialProps: {}, fabric: true });

  /** The visible text, with normal spaces. */
  const read = () => {
    const page = screen.front();
    return page ? textsOf(page).join(' ').replaceAll('\u00a0', ' ') : '';
  };
  /** Finds a view by its testID, its label, or the beginning of its text. */
  const find = (name: string) =>
    screen.all().findLast(
      ({ props, ...rest }) =>
        [props.testID, props.accessibilityLabel].includes(name) ||
        (props.onClick &&
          textsOf({ props, ...rest })
            .join('')
            .startsWith(name)),
    );
  /** Waits for a view, and sends it an event. */
  const act = (name: string, event: string, details: object = {}) => {
    const view = find(name);
    if (view) screen.send(view, event, details);
    return view !== undefined;
  };
  const touch = (view: View, event: string, place: object = { pageY: 0 }) => {
    const timestamp = performance.now();
    const finger = { identifier: 1, pageX: 0, timestamp, target: view.handle, ...place };
    const touches = event === 'topTouchStart' ? [finger] : [];
    screen.send(view, event, { ...finger, touches, changedTouches: [finger] });
  };
  /** Taps a view twice. Both touches reach it, as the phone finds them their view before the app has answered. */
  const doubleTap = async (name: string) => {
    const view = find(name);
    await new Promise((settled) => setTimeout(settled, 600)); // what has just opened takes no tap yet
    for (const event of view ? ['topTouchStart', 'topTouchEnd', 'topTouchStart', 'topTouchEnd'] : []) {
      touch(view as View, event);
      await new Promise(setImmediate);
    }
    return view !== undefined;
  };
  /** Lays a finger on a view, `y` below its top. What the phone finds there hears of it, and counts from its own top. */
  const hold = async (name: string, y = 0) => {
    await new Promise((settled) => setTimeout(settled, 600)); // as above
    const view = find(name);
    const found = view && screen.touchedAt(view);
    if (found) touch(found, 'topTouchStart', { pageY: y, locationY: found === view ? y : 0 });
    return found !== undefined;
  };
  const emit = (event: string, news: object) =>
    call<{ emit(event: string, news: object): void }>('RCTDeviceEventEmitter').emit(event, news);
  return {
    notices: phone.notices,
    channels: phone.channels,
    standing: phone.standing,
    dismissed: phone.dismissed,
    drop: (notice: Notice) => phone.drop(notice),
    played: phone.played,
    shared: phone.shared,
    lockScreen: phone.lockScreen,
    countdowns: phone.countdowns,
    fences: phone.fences,
    finishedTasks: phone.finishedTasks,
    audioMode: () => phone.audioMode,
    own,
    problems,
    read,
    /** The native props of a view. */
    props: (name: string) => find(name)?.props,
    tap: (name: string) => act(name, 'topClick'),
    doubleTap,
    hold,
    /** Sends a screen reader's command, such as "increment". */
    command: (name: string, actionName: string) => act(name, 'topAccessibilityAction', { actionName }),
    takenTouches: () => screen.takenTouches,
    type: (name: string, text: string) =>
      act(name, 'topFocus') && act(name, 'topChange', { text, eventCount: 1 }),
    /** Closes the keyboard, as going back does. The field stays focused. */
    closeKeyboard: () => emit('keyboardDidHide', {}),
    go: (path: string) => emit('url', { url: `velmo://${path}` }),
    /** Presses the phone's back button. */
    back: () => emit('hardwareBackPress', {}),
    tapNotice: (identifier: string, button?: string) => phone.tapNotice(identifier, button),
    /** Moves the phone out of a task's fence. */
    travel(position: NonNullable<Phone['position']>, task: string) {
      phone.position = position;
      phone.startTask(task, { eventType: 2 });
    },
    /** Runs a background task that a library has registered. */
    runTask: (name: string, news: object) => registry.startHeadlessTask(1, name, news),
    stop() {
      stopTimers();
      rmSync(folder, { recursive: true });
    },
  };
}

/** The texts without the invisible characters that keep words on one line. */
const textsOf = ({ props, children }: View): string[] =>
  [props.text, ...children.map((child) => textsOf(child).join(''))]
    .filter(Boolean)
    .map((words) => String(words).replaceAll('\u00a0', ' ').replaceAll('\u2060', ''));

/**
 * What the phone's script engine lacks of Node's built-in objects and functions: a comparison of Node 20 with the Hermes
 * of React Native 0.86.
 */
const LACKING = [
  'Array.prototype.toSorted',
  ...['toReversed', 'toSorted', 'with'].map((name) => `Object.getPrototypeOf(Uint8Array.prototype).${name}`),
  ...['DisplayNames', 'ListFormat', 'Locale', 'PluralRules', 'RelativeTimeFormat', 'Segmenter'].map(
    (name) => `Intl.${name}`,
  ),
  'Atomics',
  'FinalizationRegistry',
  'SharedArrayBuffer',
  'WebAssembly',
];

const APP = 'node_modules/.cache/phone-app/_expo/static/js/android';

let script: Script | undefined;
function appScript() {
  script ??= readApp();
  return script;
}

function readApp() {
  if (!existsSync(APP)) throw new Error('The app for the phone is not built yet: npm run build -- phone');
  const text = readFileSync(join(APP, readdirSync(APP)[0]), 'utf8');
  const code = text
    // Else animations would wait for their library's native code.
    .replaceAll('_common.SHOULD_BE_USE_WEB', 'true')
    .replace(/(\w+)\.__initData = \w+;/g, '$& checkWorklet($1);');
  return new Script(code, { filename: 'app.js' });
}

/** A function that runs on the animation thread, with the values it uses. */
type Worklet = { __closure?: Record<string, unknown>; __initData?: { code: string } };

/** Functions that it calls but that don't exist on that thread: a phone would crash. */
function strangersIn({ __closure = {}, __initData: { code } = { code: '' } }: Worklet): string[] {
  const [, name, body] = /^function (\w+)(.*)/s.exec(code) ?? [];
  if (!name || /reactNative(Reanimated|Worklets|GestureHandler)_/.test(name)) return [];
  return Object.entries(__closure)
    .filter(([called, own]) => typeof own === 'function' && !('__workletHash' in own) && calls(body, called))
    .map(([called]) => `${name} calls ${called} on the animations' thread, where it is missing`);
}

const calls = (code: string, name: string) =>
  new RegExp(`(?<![\\w$.])${name.replaceAll('$', '\\$')}\\(`).test(code);

/** The phone's modules, each created on first use. */
function modulesByName(known: Record<string, object>) {
  const made = new Map<string, object>();
  return (name: string | symbol) => {
    if (typeof name === 'symbol' || MISSING.test(name)) return undefined;
    if (!made.has(name)) made.set(name, anything(known[name] ?? {}));
    return made.get(name);
  };
}

function expoOf(phone: Phone, withOwn: boolean) {
  class EventEmitter {
    private readonly listeners = new Map<string, Set<(...news: unknown[]) => void>>();
    addListener(event: string, listener: (...news: unknown[]) => void) {
      const heard = this.listeners.get(event) ?? new Set();
      this.listeners.set(event, heard.add(listener));
      return { remove: () => heard.delete(listener) };
    }
    removeAllListeners = (event: string) => this.listeners.delete(event);
    emit(event: string, ...news: unknown[]) {
      for (const listener of this.listeners.get(event) ?? []) listener(...news);
    }
    release() {}
  }
  const own = new OwnModules(EventEmitter as Shared);
  const modules = modulesByName(modulesOf(phone, EventEmitter as Shared));
  const moduleOf = (name: string | symbol) => {
    if (typeof name === 'symbol' || !name.startsWith('Velmo')) return modules(name);
    return withOwn ? own.byName[name] : undefined;
  };
  const expo = {
    EventEmitter,
    NativeModule: EventEmitter,
    SharedObject: EventEmitter,
    SharedRef: EventEmitter,
    modules: new Proxy({}, { get: (_, name) => moduleOf(name) }),
    getViewConfig: () => ({ validAttributes: {}, directEventTypes: {} }),
  };
  return { expo, own };
}

/** Timers that stop with the phone, and whose errors only fail this phone. */
function ownTimers(failed: (error: unknown) => void) {
  const running = new Set<NodeJS.Timeout>();
  const kept =
    (start: typeof setTimeout) =>
    (work: (...news: unknown[]) => void, ms?: number, ...news: unknown[]) => {
      const timer = start(() => {
        try {
          work(...news);
        } catch (error) {
          failed(error);
        }
      }, ms);
      running.add(timer);
      return timer;
    };
  const timers = {
    setTimeout: kept(setTimeout),
    setInterval: kept(setInterval as typeof setTimeout),
    requestAnimationFrame: (draw: (at: number) => void) =>
      kept(setTimeout)(() => draw(performance.now()), 16),
    setImmediate,
    clearImmediate,
    clearTimeout,
    clearInterval,
    cancelAnimationFrame: clearTimeout,
  };
  return { timers, stopTimers: () => running.forEach(clearTimeout) };
}
