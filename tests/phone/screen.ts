/** A view as React Native hands it to the phone. */
export type View = {
  tag: number;
  name: string;
  props: Record<string, unknown>;
  children: View[];
  /** What React knows it by. */
  handle: unknown;
};

type Tell = (handle: unknown, event: string, details: object) => void;
type Measured = (x: number, y: number, width: number, height: number) => void;

export const WINDOW = { width: 390, height: 844 };
const ROW = 100;

/** Keeps the views that React commits, and measures all of them alike. */
export class Screen {
  private views: View[] = [];
  private readonly measured = new Set<number>();
  private tell: Tell = () => {};

  /** All views that stand on the screen, those in front last. */
  all(): View[] {
    const found: View[] = [];
    const visit = (view: View) => {
      found.push(view);
      view.children.forEach(visit);
    };
    this.views.forEach(visit);
    return found;
  }

  /** The page in front. */
  front = () => this.all().findLast(({ name }) => name === 'RNSScreen');

  send = (view: View, event: string, details: object = {}) => this.tell(view.handle, event, details);

  private commit(views: View[]) {
    this.views = views;
    setTimeout(() => {
      for (const view of this.all()) {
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

  /** React Native's door to the screen. Commits never change a view: they bring a new one. */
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
    unstable_getCurrentEventPriority: () => DEFAULT_PRIORITY,
    unstable_DefaultEventPriority: DEFAULT_PRIORITY,
  });

  /** How React Native asks a view for its place. */
  readonly places = {
    getBoundingClientRect: () => [0, 0, WINDOW.width, ROW],
    getScrollPosition: () => [0, 0],
    getChildNodes: (view: View) => view.children.map(({ handle }) => handle),
    measure: (_view: View, tell: (...sides: number[]) => void) => tell(0, 0, WINDOW.width, ROW, 0, 0),
    measureInWindow: (_view: View, tell: Measured) => tell(0, 0, WINDOW.width, ROW),
    measureLayout: (_view: View, _within: View, _failed: unknown, tell: Measured) =>
      tell(0, 0, WINDOW.width, ROW),
  };
}

const DEFAULT_PRIORITY = 32;

/** Answers with what it has, and does nothing else that it is asked to. Names of classes give such objects. */
export const anything = <Known extends object>(known: Known): Known =>
  new Proxy(known, {
    get: (_, name) => {
      if (name in known || typeof name === 'symbol' || name === 'then') return known[name as keyof Known];
      const nothing = () => (name.endsWith('Async') ? Promise.resolve() : undefined);
      const answer = /^[A-Z]/.test(name) ? Anything : nothing;
      return Object.assign(known, { [name]: answer })[name as keyof Known];
    },
    has: () => true,
  });

class Anything {
  constructor() {
    // biome-ignore lint/correctness/noConstructorReturn: whoever extends it gets what it is asked for, too
    return anything(this);
  }
}
