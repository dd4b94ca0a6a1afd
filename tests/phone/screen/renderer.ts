import { anything } from '../native';
import type { View } from './view';

type Tell = (handle: unknown, event: string, details: object) => void;

type Phone = {
  commit: (views: View[]) => void;
  /** Runs a command of the app, such as "focus" or "scrollTo". */
  command: (view: View, name: string, args: unknown[]) => void;
  /** Hears which view takes the touches, or no longer does. */
  respond: (view: View, takes: boolean) => void;
  /** Gets the function that hands events over to React. */
  connect: (tell: Tell) => void;
};

/** The functions by which React Native renders. */
export const makeRenderer = ({ commit, command, respond, connect }: Phone) =>
  anything({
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
    completeRoot: (_root: number, set: View[]) => commit(set),
    registerEventHandler: connect,
    setIsJSResponder: respond,
    dispatchCommand: command,
    unstable_getCurrentEventPriority: () => DEFAULT_PRIORITY,
    unstable_DefaultEventPriority: DEFAULT_PRIORITY,
  });

const DEFAULT_PRIORITY = 32;
