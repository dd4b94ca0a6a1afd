import type { Clock } from './clock';
import { anything } from './native';

/** A view as React Native passes it to the phone. */
export type View = {
  tag: number;
  name: string;
  props: Record<string, unknown>;
  children: View[];
  /** React's own reference to it. */
  handle: unknown;
};

type Tell = (handle: unknown, event: string, details: object) => void;
type Measured = (x: number, y: number, width: number, height: number) => void;

export const WINDOW = { width: 390, height: 844 };
const ROW = 100;

/** Keeps the views that React commits. All have the same measured size. */
export class Screen {
  private views: View[] = [];
  private readonly measured = new Set<number>();
  private readonly searched = new WeakSet<View>();
  private tell: Tell = () => {};
  /** The number of touches that a view has taken. Android then lets no scroll view inside of it scroll. */
  takenTouches = 0;

  constructor(private readonly clock: Clock) {}

  /** All views on the screen, those in front last. */
  all = () => this.viewsWithout(() => false);

  /** The views that this hasn't returned before. A phone doesn't search the whole screen after each change, either. */
  private takeNew() {
    const found = this.viewsWithout((view) => this.searched.has(view));
    for (const view of found) this.searched.add(view);
    return found;
  }

  /** The views of the screen, without some and all that is inside them. */
  private viewsWithout(isLeftOut: (view: View) => boolean): View[] {
    const found: View[] = [];
    const visit = (view: View) => {
      if (isLeftOut(view)) return;
      found.push(view);
      view.children.forEach(visit);
    };
    this.views.forEach(visit);
    return found;
  }

  /** The front screen. */
  front = () => this.all().findLast(({ name }) => name === 'RNSScreen');

  /** What takes a touch on a view: a text over it, whatever its `pointerEvents`, or else what the view has in front. */
  touchedAt(view: View): View {
    const beside = this.all().find(({ children }) => children.includes(view))?.children ?? [];
    const text = beside.slice(beside.indexOf(view)).find(({ name }) => name === 'RCTText');
    return text ?? view.children.findLast(({ props }) => props.pointerEvents !== 'none') ?? view;
  }

  /** Takes a picture of a view. Fails as on Android, which can't draw the bitmaps of expo-image into one. */
  takePicture = async (tag: number) => {
    const isDrawable = ({ name, children }: View): boolean =>
      !name.includes('ExpoImage') && children.every(isDrawable);
    const view = this.all().find((each) => each.tag === tag);
    if (!view || !isDrawable(view)) throw new Error('no picture');
    return 'file:///picture.jpg';
  };

  send = (view: View, event: string, details: object = {}) => this.tell(view.handle, event, details);

  private commit(views: View[]) {
    this.views = views;
    this.clock.after(0, () => {
      for (const view of this.takeNew()) {
        if (this.measured.has(view.tag)) continue;
        if (view.name === 'RNCSafeAreaProvider') {
          const insets = { top: 24, bottom: 24, left: 0, right: 0 };
          this.send(view, 'topInsetsChange', { insets, frame: { x: 0, y: 0, ...WINDOW } });
        } else if (view.props.onLayout) this.send(view, 'topLayout', { layout: { x: 0, y: 0, ...WINDOW } });
        else continue;
        this.measured.add(view.tag);
      }
    });
  }

  /** The functions by which React Native renders. A commit never changes a view, but replaces it. */
  readonly manager = anything({
    createNode: (tag: number, name: string, _root: number, props: object, handle: unknown): View => ({
      tag,
      name,
      props: { ...props },
      children: [],
      handle,
    }),
    cloneNode: (view: View) => ({ ...view }),
    cloneNodeWithNewProps: (view: View, props: object) => ({ ...view, props: { ...view.props, ...props } }),
    cloneNodeWithNewChildren: (view: View, children: View[] = []) => ({ ...view, children }),
    cloneNodeWithNewChildrenAndProps: (view: View, ...news: (View[] | object)[]) => ({
      ...view,
      props: { ...view.props, ...news.find((each) => !Array.isArray(each)) },
      children: news.find(Array.isArray) ?? [],
    }),
    appendChild: (parent: View, child: View) => {
      parent.children = [...parent.children, child];
    },
    createChildSet: () => [],
    appendChildToSet: (set: View[], child: View) => void set.push(child),
    completeRoot: (_root: number, set: View[]) => this.commit(set),
    registerEventHandler: (tell: Tell) => {
      this.tell = tell;
    },
    setIsJSResponder: (_view: View, takes: boolean) => {
      if (takes) this.takenTouches += 1;
    },
    dispatchCommand: (view: View, command: string) => {
      if (command === 'blur') this.send(view, 'topBlur');
    },
    unstable_getCurrentEventPriority: () => DEFAULT_PRIORITY,
    unstable_DefaultEventPriority: DEFAULT_PRIORITY,
  });

  /** The functions by which React Native measures a view. */
  private readonly places = {
    getBoundingClientRect: () => [0, 0, WINDOW.width, ROW],
    getScrollPosition: () => [0, 0],
    getChildNodes: (view: View) => view.children.map(({ handle }) => handle),
    measure: (_view: View, tell: (...sides: number[]) => void) => tell(0, 0, WINDOW.width, ROW, 0, 0),
    measureInWindow: (_view: View, tell: Measured) => tell(0, 0, WINDOW.width, ROW),
    measureLayout: (_view: View, _within: View, _failed: unknown, tell: Measured) =>
      tell(0, 0, WINDOW.width, ROW),
  };

  readonly modules = { NativeDOMCxx: this.places, RNViewShot: { captureRef: this.takePicture } };
}

const DEFAULT_PRIORITY = 32;
