import type { Device } from './device';
import { BAR } from './screen/android-style';
import { Keyboard } from './screen/keyboard';
import { Layout, type Place } from './screen/layout';
import { isList, List } from './screen/list';
import { Positions } from './screen/positions';
import { makeRenderer } from './screen/renderer';
import { ScreenReader } from './screen/screen-reader';
import { isWindow, type View } from './screen/view';

type Tell = (handle: unknown, event: string, details: object) => void;
type Measured = (...sides: number[]) => void;
type Command = { view: View; name: string; args: unknown[]; isLate?: boolean };

/**
 * What the app draws. React commits views, and the next frame shows them. It runs the app's commands first, such as a
 * scroll, and only then draws the layout that was made with them (`MountItemDispatcher.kt`). The app hears of all later.
 */
export class Screen {
  /** What the user sees. */
  readonly drawn = new Positions(
    (tag) => this.lists.get(tag)?.offset ?? 0,
    (place, before) => {
      const { view } = place;
      this.reader.hear(place, before);
      if (before) return;
      if (isList(view)) this.lists.set(view.tag, new List(place));
      if (view.props.autoFocus) this.keyboard.focus(view);
      if (isWindow(view)) this.keyboard.enterWindow(({ tag }) => this.drawn.path(tag).at(-1)?.view === view);
    },
  );
  /** What the app measures. */
  private readonly committed = new Positions(
    (tag) => this.lists.get(tag)?.told ?? 0,
    (place, before) => this.tellLayout(place, before),
  );
  readonly lists = new Map<number, List>();
  readonly layout: Layout;
  readonly keyboard: Keyboard;
  private readonly reader: ScreenReader;
  private window: View = { tag: -1, name: 'Window', props: {}, children: [], handle: null };
  private laidOut: Place | undefined;
  private commands: Command[] = [];
  private news: (() => void)[] = [];
  private isFrameComing = false;
  private tell: Tell = () => {};
  /** The number of touches that a view has taken. Android then lets no scroll view inside of it scroll. */
  takenTouches = 0;

  constructor(private readonly device: Device) {
    this.layout = new Layout(device);
    this.keyboard = new Keyboard(device, this.send);
    this.reader = new ScreenReader(device, this.drawn);
  }

  /** All views on the screen, those in front last. */
  all = (): View[] => {
    const found: View[] = [];
    const visit = (view: View) => {
      found.push(view);
      view.children.forEach(visit);
    };
    this.drawn.of(this.window.tag)?.view.children.forEach(visit);
    return found;
  };

  /** The front screen. Those of other tabs aren't active. */
  front = () => this.all().findLast(({ name, props }) => name === 'RNSScreen' && props.activityState !== 0);

  frontWindow = () => this.all().findLast(isWindow) ?? this.window;

  /** What a screen reader reads of the front window, stop by stop. */
  readAloud = () => this.reader.read(this.frontWindow()).filter(Boolean);

  /** The view that a finger reaches, in the front window. */
  touchedAt = (x: number, y: number) => {
    const { tag } = this.frontWindow();
    const window = this.drawn.of(tag);
    return window ? this.drawn.touchedAt([x, y], window) : null;
  };

  /** Whether the keyboard lies over a view, and no list brings the view out from under it. */
  isUnderKeyboard({ tag }: View): boolean {
    const place = this.drawn.rectOf(tag);
    if (!place || !this.keyboard.isOpen) return false;
    const middle = (place.top + place.bottom) / 2;
    const highest = this.drawn
      .path(tag)
      .reduce((y, { view }) => y - (this.lists.get(view.tag)?.rest ?? 0), middle);
    return highest > this.device.look.size[1] - this.keyboard.height;
  }

  send = (view: View, event: string, details: object = {}) => this.tell(view.handle, event, details);

  private commit(children: View[]) {
    this.window = { ...this.window, children };
    this.laidOut = this.layout.layOut(this.window);
    this.committed.update(this.laidOut);
    this.askForFrame();
  }

  private tellLayout({ view, at, box }: Place, before?: Place) {
    const { onLayout, onTextLayout } = view.props;
    const [[x, y], [width, height]] = [at, box.size];
    const hasMoved = !before || `${at} ${box.size}` !== `${before.at} ${before.box.size}`;
    const later = (event: string, details: object) => this.news.push(() => this.send(view, event, details));
    if (view.name === 'RNCSafeAreaProvider' && hasMoved)
      later('topInsetsChange', {
        insets: { top: BAR, bottom: BAR, left: 0, right: 0 },
        frame: { x, y, width, height },
      });
    if (onLayout && hasMoved) later('topLayout', { layout: { x, y, width, height } });
    const knows = before?.view.props.onTextLayout && `${before.box.lines}` === `${box.lines}`;
    if (onTextLayout && !knows) later('topTextLayout', { lines: box.lines?.map((text) => ({ text })) });
  }

  /** Moves a list under the user's finger. */
  scroll(list: List, by: number) {
    list.move(by);
    this.askForFrame();
  }

  private askForFrame() {
    if (this.isFrameComing) return;
    this.isFrameComing = true;
    this.device.clock.nextFrame(() => this.drawFrame());
  }

  private drawFrame() {
    const { clock } = this.device;
    this.isFrameComing = false;
    for (const list of this.lists.values()) list.noteRow();
    for (const command of this.commands.splice(0)) this.run(command);
    if (this.laidOut) this.drawn.update(this.laidOut);
    this.keyboard.check(({ tag }) => this.drawn.of(tag) !== undefined, this.isCovered);
    for (const [tag, list] of this.lists) {
      const place = this.drawn.of(tag);
      if (!place) {
        this.lists.delete(tag);
        continue;
      }
      list.draw(place);
      list.isCovered = this.isCovered(place.view);
      if (list.glideOn(clock.now())) this.askForFrame();
      const scroll = list.takeScroll();
      if (scroll)
        this.news.push(() => {
          list.told = scroll.contentOffset.y;
          this.send(place.view, 'topScroll', scroll);
        });
    }
    clock.after(1, () => {
      for (const tell of this.news.splice(0)) tell();
    });
  }

  private run(command: Command) {
    const { view, name, args, isLate } = command;
    if (!this.drawn.of(view.tag)) {
      if (isLate) return;
      this.commands.push({ ...command, isLate: true }); // the view may come with this frame
      this.askForFrame();
    } else if (name === 'scrollTo')
      this.lists.get(view.tag)?.scrollTo(Number(args[1]), Boolean(args[2]), this.device.clock.now());
    else if (name === 'focus') this.keyboard.focus(view);
    else if (name === 'blur') this.keyboard.blur(view);
  }

  /** Whether another screen lies over the one of a view. Android takes it out of the window (`ScreenStack.kt`). */
  isCovered = ({ tag }: View): boolean => {
    const path = this.drawn.path(tag).map(({ view }) => view);
    return path.some((view, at) => {
      if (view.name !== 'RNSScreen') return false;
      const beside = path[at + 1].children;
      const over = beside.slice(beside.findIndex((each) => each.tag === view.tag) + 1);
      return over.some(
        ({ name, props }) =>
          name === 'RNSScreen' &&
          props.activityState !== 0 && // as those of the other tabs
          !/transparent/i.test(String(props.stackPresentation)),
      );
    });
  };

  readonly manager = makeRenderer({
    commit: (views) => this.commit(views),
    command: (view, name, args) => {
      this.commands.push({ view, name, args });
      this.askForFrame();
    },
    respond: (_, takes) => {
      if (takes) this.takenTouches += 1;
    },
    connect: (tell) => {
      this.tell = tell;
    },
  });

  private measure({ tag }: View): [number, number, number, number] {
    const place = this.committed.rectOf(tag);
    return place ? [place.left, place.top, place.right - place.left, place.bottom - place.top] : [0, 0, 0, 0];
  }

  /** The functions by which React Native measures a view. */
  private readonly measures = {
    getBoundingClientRect: (view: View) => this.measure(view),
    getScrollPosition: ({ tag }: View) => [0, this.lists.get(tag)?.told ?? 0],
    getChildNodes: (view: View) =>
      (this.committed.of(view.tag)?.view ?? view).children.map(({ handle }) => handle),
    measure: (view: View, tell: Measured) => {
      const [x, y, width, height] = this.measure(view);
      tell(...(this.committed.of(view.tag)?.at ?? [0, 0]), width, height, x, y);
    },
    measureInWindow: (view: View, tell: Measured) => tell(...this.measure(view)),
    measureLayout: (view: View, within: View, _failed: unknown, tell: Measured) => {
      const [[x, y, width, height], [left, top]] = [this.measure(view), this.measure(within)];
      tell(x - left, y - top, width, height);
    },
  };

  /** Takes a picture of a view. Fails as on Android, which can't draw the bitmaps of expo-image into one. */
  private takePicture = async (tag: number) => {
    const isDrawable = ({ name, children }: View): boolean =>
      !name.includes('ExpoImage') && children.every(isDrawable);
    const view = this.all().find((each) => each.tag === tag);
    if (!view || !isDrawable(view)) throw new Error('no picture');
    return 'file:///picture.jpg';
  };

  private readonly accessibility = {
    isTouchExplorationEnabled: (tell: (isOn: boolean) => void) => tell(this.device.isReadAloud),
    announceForAccessibility: (words: string) => this.device.said.push(words),
  };

  readonly modules = {
    NativeDOMCxx: this.measures,
    RNViewShot: { captureRef: this.takePicture },
    AccessibilityInfo: this.accessibility,
  };
}
