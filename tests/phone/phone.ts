/**
 * A simulated phone without a display: runs the app's Android build with simulated native modules, and returns the
 * views that it renders. Tests the code that doesn't run in the browser.
 *
 *     const phone = await startPhone({ stored, services });
 *     await phone.go('surah/18');
 *     await phone.tap('dock.play');
 *     await phone.draw('playing.png');
 *
 * What Android does by itself is in the files beside this one, one for each facility.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { AppProcess } from './app-process';
import { makeCamera } from './camera';
import { makeCountdowns } from './countdowns';
import { Device } from './device';
import { makeDialogs } from './dialogs';
import { drawScreen } from './drawing/draw';
import { takeZone } from './engine';
import { type ModelRuntime, makeListeningModel } from './listening-model';
import { makeMicrophone } from './microphone';
import { makeNetwork } from './network';
import { makeNotices } from './notices';
import { OwnModules } from './own-modules';
import { type Permission, Permissions } from './permissions';
import { makePictures } from './pictures';
import { makePlaces } from './places';
import { makePlainModules } from './plain-modules';
import { faultsOf } from './screen/faults';
import { loadLayout } from './screen/layout';
import { isOnPhone } from './screen/screen-reader';
import { Finger } from './screen/touches';
import { isWindow, textsOf, type View } from './screen/view';
import { Shade } from './shade';
import { makeSockets } from './sockets';
import { makeSound } from './sound';
import { makeStorage } from './storage';
import { makeWidgets } from './widgets';

export type Start = {
  stored?: Record<string, unknown>;
  services: string;
  /** Whether the build has the app's own Android modules. */
  withOwn?: boolean;
  /** Whether the phone starts the app only for a background task, without a screen. */
  closed?: boolean;
  /** The time at which the phone starts. */
  at?: string;
  /** What runs the listening model. */
  runtime?: ModelRuntime;
  /** What the user has allowed before. */
  allowed?: readonly Permission[];
  /** Width and height of the screen, in points. */
  size?: readonly [number, number];
  /** The phone's setting for the size of texts. */
  textSize?: number;
};

export type Phone = Awaited<ReturnType<typeof startPhone>>;

/** Until a screen has opened and loaded what it shows. */
const SETTLED_MS = 2000;

export async function startPhone(start: Start) {
  const { stored = {}, services, withOwn = true, closed = false, at } = start;
  const { runtime, allowed = ['notices'], size = [390, 844], textSize = 1 } = start;
  await loadLayout();
  const folder = mkdtempSync(join(tmpdir(), 'velmo-phone-'));
  const texts = Object.entries(stored).map(
    ([key, value]) => [key, typeof value === 'string' ? value : JSON.stringify(value)] as const,
  );
  const device = new Device(folder, new Map(texts), services, { size, textSize }, at);
  const { clock, problems } = device;
  const permissions = new Permissions(device, allowed);
  const sound = makeSound(device);
  const shade = new Shade(device, permissions);
  const notices = makeNotices(device, permissions, shade, withOwn);
  const countdowns = makeCountdowns(device, shade);
  const places = makePlaces(device, permissions);
  const widgets = makeWidgets(device);
  const network = makeNetwork(device);
  const plain = makePlainModules();
  const camera = makeCamera(device, permissions, () => app.screen);
  const pictures = makePictures(device, permissions);
  const own = new OwnModules();
  own.redrawAt = widgets.redrawAt;
  own.isInCall = sound.isInCall;
  own.endOtherSounds = sound.endOthers;
  const microphone = makeMicrophone(device, permissions);
  const dialogs = makeDialogs();
  if (withOwn) shade.whenHeard = () => own.tell('VelmoSound', 'noticeSound');
  const parts = [
    ...[sound, notices, countdowns, places, widgets, network, plain, camera, pictures, microphone, dialogs],
    ...[makeListeningModel(device, runtime), makeSockets(device), makeStorage(device)],
  ];
  const app = new AppProcess(device, withOwn ? [...parts, own] : parts);
  app.start(!closed);

  /** The visible text, with normal spaces. */
  const read = () => {
    const page = app.screen.front();
    return page ? textsOf(page).join(' ') : '';
  };
  /** Finds a view by its testID, its label, or the beginning of its text. */
  const find = (name: string) =>
    app.screen.all().findLast(
      ({ props, ...rest }) =>
        props.testID === name ||
        (props.accessibilityLabel === name && isOnPhone({ props, ...rest })) ||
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
  /** Presses a button of the dialog in front, or else a view of the app, unless the keyboard lies over it. */
  const tap = (name: string) => {
    if (dialogs.press(name)) return true;
    const view = find(name);
    return view !== undefined && !app.screen.isUnderKeyboard(view) && act(name, 'topClick');
  };
  /** Waits for a view, and touches it. */
  const touch = async (name: string, how: (finger: Finger, view: View) => Promise<void>) => {
    const view = await wait(name, () => find(name));
    await how(new Finger(device, app.screen), view);
  };
  /** Lets time pass until a view is there, and taps it. */
  const press = (name: string) => wait(name, () => tap(name));
  const go = (path: string) => device.emit('url', { url: `velmo://${path}` });
  /** Goes back. The keyboard takes it first, then a dialog or a window over the app. */
  const back = () => {
    const { keyboard, all, send } = app.screen;
    const window = all().findLast(isWindow);
    if (keyboard.isOpen) keyboard.show(false);
    else if (dialogs.dismiss()) return;
    else if (window) send(window, 'topRequestClose');
    else device.emit('hardwareBackPress', {});
  };
  let hasOpened = false;
  return {
    ...sound.controls,
    ...shade.controls,
    ...notices.controls,
    ...countdowns.controls,
    ...places.controls,
    ...widgets.controls,
    ...network.controls,
    ...plain.controls,
    ...camera.controls,
    ...pictures.controls,
    ...microphone.controls,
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
    press,
    /** Lets time pass until Android asks for a permission, and gives it. */
    allow: (what: Permission) => wait(`question about ${what}`, () => permissions.answer(what, true)),
    refuse: (what: Permission) => wait(`question about ${what}`, () => permissions.answer(what, false)),
    /** Turns a screen reader on. */
    turnOnScreenReader() {
      device.isReadAloud = true;
      device.emit('touchExplorationDidChange', true);
    },
    /** What a screen reader reads of the front window from its beginning to its end, stop by stop. */
    readAloud: () => app.screen.readAloud(),
    /** What a screen reader has said by itself. */
    said: device.said,
    /** Where a view is on the screen, in points. */
    placeOf: (name: string) => app.screen.drawn.rectOf(find(name)?.tag ?? 0),
    /** The test ids of the views that are seen in the middle of the screen at a height. */
    seenAt: (y: number) =>
      app.screen.drawn
        .path(app.screen.touchedAt(device.look.size[0] / 2, y)?.view.tag ?? 0)
        .map(({ view }) => String(view.props.testID)),
    /** Draws the screen into a file. */
    draw: (file: string) => drawScreen(app.screen, device, file),
    /** The texts on the screen that are broken within a word, cut off, or lie over each other. */
    faults: () => faultsOf(app.screen),
    /** The native props of a view. */
    props: (name: string) => find(name)?.props,
    tap,
    doubleTap: (name: string) => touch(name, (finger, view) => finger.tapTwice(view)),
    hold: (name: string, x?: number) => touch(name, (finger, view) => finger.hold(view, x)),
    /** Scrolls a list by hand. */
    drag: (list: string, by: number) => touch(list, (finger, view) => finger.drag(view, by)),
    /** Swipes home from a list, which moves until Android takes the finger. */
    async swipeHome(list: string) {
      await touch(list, (finger, view) => finger.drag(view, 100, false));
      device.leave();
    },
    /** Sends a screen reader's command, such as "increment". */
    command: (name: string, actionName: string) => act(name, 'topAccessibilityAction', { actionName }),
    takenTouches: () => app.screen.takenTouches,
    /** Touches a text field and types a text. */
    type(name: string, text: string) {
      const field = find(name);
      if (field) app.screen.keyboard.focus(field);
      app.screen.keyboard.type(text);
      return field !== undefined;
    },
    go,
    /**
     * Opens an address, "" for the home, and taps on what follows it after each ">". First closes what the taps of the last
     * call opened.
     */
    async show(screen: string) {
      const [address, ...taps] = screen.split('>').map((part) => part.trim());
      if (hasOpened) {
        back();
        await clock.pass(SETTLED_MS);
      }
      hasOpened = taps.length > 0;
      go(address);
      await clock.pass(SETTLED_MS);
      for (const name of taps) {
        await press(name);
        await clock.pass(SETTLED_MS);
      }
    },
    isKeyboardOpen: () => app.screen.keyboard.isOpen,
    back,
    /** Runs a background task that a library has registered. */
    runTask: (name: string, news: object) => app.runTask(name, news),
    isAway: () => device.isAway,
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
      app.screen.layout.end();
      takeZone();
      rmSync(folder, { recursive: true });
    },
  };
}
