import { format } from 'node:util';
import { createContext, Script } from 'node:vm';
import { readCode } from './build';
import type { Device } from './device';
import { anything, Native } from './native';
import type { Screen } from './screen';

type Modules = Record<string, object | undefined>;
type App = { expo: Modules; turbo: Modules; reload: () => Promise<void> };

/**
 * Runs the app's code, as the phone's script engine does when Android starts the app's process. Returns how to call the
 * modules that React Native registers for its native side.
 */
export function runApp(device: Device, screen: Screen, { expo, turbo, reload }: App) {
  const { clock, problem } = device;
  takeZone(device.zone);
  const problemsBefore = device.problems.length;
  const callable = new Map<string, () => unknown>();
  const turboModule = modulesByName(turbo, clock.isAlive);
  const expoModule = modulesByName(expo, clock.isAlive);
  const world: Record<string, unknown> = {
    ...clock.appTimers,
    TextEncoder,
    atob,
    btoa,
    phoneTime: clock.now,
    phoneZone: () => (env ? device.zone : undefined),
    console: {
      ...console,
      log() {},
      info() {},
      warn() {},
      error: (...said: unknown[]) => problem(format(...said)),
    },
    __DEV__: false,
    RN$Bridgeless: true,
    RN$registerCallableModule: (name: string, make: () => unknown) => callable.set(name, make),
    RN$LegacyInterop_UIManager_getConstants: () => anything({ ViewManagerNames: [] }),
    __turboModuleProxy: turboModule,
    nativeModuleProxy: new Proxy({}, { get: (_, name) => turboModule(name) }),
    nativeFabricUIManager: screen.manager,
    checkWorklet: (worklet: Worklet) => strangersIn(worklet).forEach(problem),
    __reanimatedModuleProxy: anything({ getStaticFeatureFlag: () => false, getSettledUpdates: () => [] }),
    expo: {
      EventEmitter: Native,
      NativeModule: Native,
      SharedObject: Native,
      SharedRef: Native,
      modules: new Proxy({}, { get: (_, name) => expoModule(name) }),
      reloadAppAsync: reload,
      getViewConfig: (module: string) => ({
        validAttributes: { source: true, contentFit: true, contentPosition: true }, // of expo-image
        directEventTypes: eventTypesOf(expo[module] ?? {}),
      }),
    },
  };
  device.world = world;
  const context = createContext(Object.assign(world, { global: world, window: world, self: world }));
  new Script(LACKING.map((name) => `delete ${name};`).join('')).runInContext(context);
  new Script(`(${keepTime})()`).runInContext(context);
  appScript().runInContext(context);
  if (device.problems.length > problemsBefore) throw new Error(device.problems.join('\n'));
  return <Module>(name: string) => (callable.get(name)?.() ?? world[name]) as Module;
}

/** The events of a module's view, as React Native wants them. */
const eventTypesOf = ({ viewEvents = [] }: { viewEvents?: string[] }) =>
  Object.fromEntries(viewEvents.map((name) => [name.replace('on', 'top'), { registrationName: name }]));

/** Missing in other engines than Node, which can't change their zone. */
const { env } = (globalThis as { process?: { env: Record<string, string | undefined> } }).process ?? {};
const ownZone = env?.TZ;

/** Sets the zone of the app's dates, which the phone's engine reads only when it starts. Without one, gives it back. */
export function takeZone(zone = ownZone) {
  if (!env) return;
  if (zone) env.TZ = zone;
  else delete env.TZ;
}

/** Gives the app's dates the phone's time, and its texts the phone's zone. */
function keepTime() {
  type World = typeof globalThis & { phoneTime: () => number; phoneZone: () => string | undefined };
  const world = globalThis as World;
  const { phoneTime, phoneZone, Date: Real } = world;
  world.Intl.DateTimeFormat = new Proxy(world.Intl.DateTimeFormat, {
    construct: (Own, [locale, options]) => new Own(locale, { timeZone: phoneZone(), ...options }),
  });
  world.Date = new Proxy(Real, {
    construct: (Own, given) => (given.length ? Reflect.construct(Own, given) : new Own(phoneTime())),
    get: (Own, name) => (name === 'now' ? phoneTime : Reflect.get(Own, name)),
  });
}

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

let script: Script | undefined;
function appScript() {
  script ??= readApp();
  return script;
}

function readApp() {
  const code = readCode()
    // Else animations would wait for their library's native code.
    .replaceAll('_common.SHOULD_BE_USE_WEB', 'true')
    .split(/^(?=__d\()/m)
    .map((file) => {
      const isApps = /Gesture\.\w+\(\)\.runOnJS\(true\)/.test(file); // its gestures run on the app's own thread
      return isApps ? file : file.replace(/(\w+)\.__initData = \w+;/g, '$& checkWorklet($1);');
    })
    .join('');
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

/**
 * Modules only for development, the router's own controls, which the app leaves out, and the app's own. Their functions
 * may be missing, too.
 */
const MAY_BE_MISSING = /^(ExpoGo|ExpoUpdates|ExpoObserve|EXDevLauncher|ExpoUI|Velmo.*)$/;

/** The phone's modules. Those that no test needs exist, but do nothing. An app that has ended gets no answer. */
function modulesByName(known: Modules, isAlive: () => boolean) {
  const made = new Map<string, object | undefined>();
  const get = (module: object, name: string | symbol) => (isAlive() ? Reflect.get(module, name) : noAnswer);
  return (name: string | symbol) => {
    if (typeof name === 'symbol') return undefined;
    if (!made.has(name)) {
      const module = MAY_BE_MISSING.test(name) ? known[name] : anything(known[name] ?? {});
      made.set(name, module && new Proxy(module, { get }));
    }
    return made.get(name);
  };
}

const noAnswer = () => new Promise(() => {});
