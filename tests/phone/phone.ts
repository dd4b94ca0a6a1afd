/**
 * A simulated phone without a display: runs the app's Android build with simulated native modules, and returns the
 * views that it renders. Tests the code that doesn't run in the browser.
 *
 *     const phone = await startPhone({ stored, services });
 *     await phone.go('surah/18');
 *     await phone.tap('dock.play');
 *
 * What Android does by itself is in the files beside this one, one for each facility.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { AppProcess } from './app-process';
import { makeCountdowns } from './countdowns';
import { Device } from './device';
import { takeZone } from './engine';
import { makeNetwork } from './network';
import { makeNotices } from './notices';
import { OwnModules } from './own-modules';
import { Permissions } from './permissions';
import { makePlaces } from './places';
import { makePlainModules } from './plain-modules';
import type { View } from './screen';
import { Shade } from './shade';
import { makeSound } from './sound';
import { makeStorage } from './storage';
import { makeWidgets } from './widgets';

type Start = {
  stored?: Record<string, unknown>;
  services: string;
  /** Whether the build has the app's own Android modules. */
  withOwn?: boolean;
  /** Whether the phone starts the app only for a background task, without a screen. */
  closed?: boolean;
  /** The time at which the phone starts. */
  at?: string;
};

export async function startPhone({ stored = {}, services, withOwn = true, closed = false, at }: Start) {
  const folder = mkdtempSync(join(tmpdir(), 'velmo-phone-'));
  const texts = Object.entries(stored).map(
    ([key, value]) => [key, typeof value === 'string' ? value : JSON.stringify(value)] as const,
  );
  const device = new Device(folder, new Map(texts), services, at);
  const { clock, problems } = device;
  const permissions = new Permissions(device);
  const sound = makeSound(device, permissions);
  const shade = new Shade(device, permissions);
  const notices = makeNotices(device, permissions, shade, withOwn);
  const countdowns = makeCountdowns(device, shade);
  const places = makePlaces(device, permissions);
  const widgets = makeWidgets(device);
  const network = makeNetwork(device);
  const plain = makePlainModules(permissions);
  const own = new OwnModules();
  own.redrawAt = widgets.redrawAt;
  if (withOwn) shade.whenHeard = () => own.tell('VelmoSound', 'noticeSound');
  const parts = [sound, notices, countdowns, places, widgets, network, plain, makeStorage(device)];
  const app = new AppProcess(device, withOwn ? [...parts, own] : parts);
  app.start(!closed);

  /** The visible text, with normal spaces. */
  const read = () => {
    const page = app.screen.front();
    return page ? textsOf(page).join(' ').replaceAll('\u00a0', ' ') : '';
  };
  /** Finds a view by its testID, its label, or the beginning of its text. */
  const find = (name: string) =>
    app.screen.all().findLast(
      ({ props, ...rest }) =>
        [props.testID, props.accessibilityLabel].includes(name) ||
        (props.onClick &&
          textsOf({ props, ...rest })
            .join('')
            .startsWith(name)),
    );
  /** Lets time pass until something is there, for a minute at most. */
  const wait = async <Found>(what: string, look: () => Found) => {
    for (let ms = 0; ms < 60_000; ms += 50) {
      const found = look();
      if (found) return found;
      await clock.pass(50);
    }
    throw new Error(`${what} isn’t there. The screen shows: ${read()}`);
  };
  /** Sends a view an event. Tells whether there is one. */
  const act = (name: string, event: string, details: object = {}) => {
    const view = find(name);
    if (view) app.screen.send(view, event, details);
    return view !== undefined;
  };
  const touch = (view: View, event: string, place: object = { pageY: 0 }) => {
    const timestamp = clock.uptime();
    const finger = { identifier: 1, pageX: 0, timestamp, target: view.handle, ...place };
    const touches = event === 'topTouchStart' ? [finger] : [];
    app.screen.send(view, event, { ...finger, touches, changedTouches: [finger] });
  };
  /** Taps a view twice. Both touches reach it, as the phone finds them their view before the app has answered. */
  const doubleTap = async (name: string) => {
    const view = find(name);
    await clock.pass(600); // what has just opened takes no tap yet
    for (const event of view ? ['topTouchStart', 'topTouchEnd', 'topTouchStart', 'topTouchEnd'] : []) {
      touch(view as View, event);
      await new Promise(setImmediate);
    }
    return view !== undefined;
  };
  /** Lays a finger on a view, `y` below its top. What the phone finds there hears of it, and counts from its own top. */
  const hold = async (name: string, y = 0) => {
    await clock.pass(600); // as above
    const view = find(name);
    const found = view && app.screen.touchedAt(view);
    if (found) touch(found, 'topTouchStart', { pageY: y, locationY: found === view ? y : 0 });
    return found !== undefined;
  };
  return {
    ...sound.controls,
    ...shade.controls,
    ...notices.controls,
    ...countdowns.controls,
    ...places.controls,
    ...widgets.controls,
    ...network.controls,
    ...plain.controls,
    permissions,
    own,
    problems,
    /** Lets time pass. It takes only as long as the app has to do in it. */
    pass: (ms: number) => clock.pass(ms),
    now: clock.now,
    read,
    wait,
    /** Lets time pass until the words are on the screen. */
    see: (words: string) => wait(`“${words}”`, () => read().includes(words)),
    /** Lets time pass until a view is there, and taps it. */
    press: (name: string) => wait(name, () => act(name, 'topClick')),
    /** The native props of a view. */
    props: (name: string) => find(name)?.props,
    tap: (name: string) => act(name, 'topClick'),
    doubleTap,
    hold,
    /** Sends a screen reader's command, such as "increment". */
    command: (name: string, actionName: string) => act(name, 'topAccessibilityAction', { actionName }),
    takenTouches: () => app.screen.takenTouches,
    type: (name: string, text: string) =>
      act(name, 'topFocus') && act(name, 'topChange', { text, eventCount: 1 }),
    /** Closes the keyboard, as going back does. The field stays focused. */
    closeKeyboard: () => device.emit('keyboardDidHide', {}),
    go: (path: string) => device.emit('url', { url: `velmo://${path}` }),
    /** Presses the phone's back button. */
    back: () => device.emit('hardwareBackPress', {}),
    /** Runs a background task that a library has registered. */
    runTask: (name: string, news: object) => app.runTask(name, news),
    leave: () => device.leave(),
    come: () => device.come(),
    sleep: () => device.sleep(),
    wake: () => device.wake(),
    /** Opens the app by its icon, or by a link. */
    openApp: (link?: string) => app.open(link),
    /** Closes the app's window, while its code runs on. */
    closeWindow: () => app.closeWindow(),
    /** Ends the app in the background, as Android does when it needs the memory. */
    endApp: () => app.end(),
    /** Turns the phone off. */
    turnOff: () => app.turnOff(),
    /** Turns it on again, and unlocks it. */
    unlock: () => app.unlock(),
    stop() {
      clock.stop();
      takeZone();
      rmSync(folder, { recursive: true });
    },
  };
}

/** The texts without the invisible characters that keep words on one line. */
const textsOf = ({ props, children }: View): string[] =>
  [props.text, ...children.map((child) => textsOf(child).join(''))]
    .filter(Boolean)
    .map((words) => String(words).replaceAll('\u00a0', ' ').replaceAll('\u2060', ''));
