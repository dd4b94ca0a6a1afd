import type { Device } from '../device';
import type { Place } from './layout';
import type { Positions } from './positions';
import { textsOf, type View } from './view';

const KEEPING =
  /^(accessible|elevation|nativeID|on(Click|MoveS|Pointer|Resp|StartS|Touch).*|transform|zIndex)$/;
const DRAWN = /^(backgroundColor|border.*Width|boxShadow|focusable|nativeBackgroundAndroid|testID)$/;

const has = ({ props }: View, names: RegExp) =>
  Object.entries(props).some(([name, value]) => names.test(name) && value != null && value !== false);

/** Whether the views inside stay inside. Android hangs them beside a view that only arranges (`ViewShadowNode.cpp`). */
const keepsViews = (view: View) =>
  view.name !== 'RCTView' ||
  view.props.collapsable === false ||
  (view.props.opacity ?? 1) !== 1 ||
  (view.props.overflow ?? 'visible') !== 'visible' ||
  (view.props.importantForAccessibility ?? 'auto') !== 'auto' ||
  ['none', 'box-only'].includes(String(view.props.pointerEvents)) ||
  has(view, KEEPING);

/** Whether Android gets a view, with its label. */
export const isOnPhone = (view: View) => keepsViews(view) || has(view, DRAWN);

const inside = (view: View): View[] =>
  view.children.flatMap((child) => {
    if (keepsViews(child) || view.props.collapsableChildren === false) return child;
    return isOnPhone(child) ? [{ ...child, children: [] }, ...inside(child)] : inside(child);
  });

const isHidden = ({ props }: View) =>
  props.importantForAccessibility === 'no-hide-descendants' ||
  props.opacity === 0 ||
  props.activityState === 0;

const isStop = ({ name, props }: View) =>
  Boolean(props.accessible || props.focusable) || name === 'AndroidTextInput';

/** Whether a view is filled before it is shown. */
const isFrame = ({ name }: View) => /^(RNSScreen|RCTModalHostView|Window)$/.test(name);

/** What a field holds, or a view's label and value, or its text (`BaseViewManager.java`: `updateViewContentDescription`). */
function ownWords(view: View): string {
  const { accessibilityLabel, accessibilityValue, placeholder, text } = view.props;
  const { text: value } = (accessibilityValue ?? {}) as { text?: string };
  const label = [accessibilityLabel, value].filter(Boolean).join(', ');
  if (view.name === 'AndroidTextInput') return String(text || label || placeholder || '');
  return label || (view.name === 'RCTText' ? textsOf(view).join('') : '');
}

/** What a screen reader says (`ReactAccessibilityDelegate.kt`). Android's own `ViewGroup` gives it the order. */
export class ScreenReader {
  private readonly filled = new Set<number>();

  constructor(
    private readonly device: Device,
    private readonly drawn: Positions,
  ) {}

  /** The views in a view, from top to bottom. Those beside each other follow the direction of the text. */
  private viewsIn(view: View, isRtl: boolean): View[] {
    const views = inside(view).filter((each) => !isHidden(each));
    if (view.name === 'RNSScreenStack') return views.slice(-1); // the others are hidden (`ScreenStack.kt`)
    const nowhere = { left: 0, top: 0, right: 0, bottom: 0 };
    return views
      .map((each) => ({ each, ...(this.drawn.rectOf(each.tag) ?? nowhere) }))
      .sort((one, other) => {
        if (one.bottom <= other.top || one.top >= other.bottom) return one.top - other.top;
        const beside = isRtl ? other.right - one.right : one.left - other.left;
        return beside || one.top - other.top || other.bottom - one.bottom;
      })
      .map(({ each }) => each);
  }

  /** What is said of a view: its own words, or those of the views inside that are no stops of their own. */
  private wordsOf(view: View, isRtl = false): string {
    const parts = this.viewsIn(view, isRtl).filter((each) => !isStop(each));
    const words = parts.map((each) => this.wordsOf(each, isRtl)).filter(Boolean);
    return ownWords(view) || words.join(', ');
  }

  /** What is read of a view from its beginning to its end, stop by stop. */
  read(view: View, isInStop = false, wasRtl = false): string[] {
    const isRtl = view.props.direction ? view.props.direction === 'rtl' : wasRtl;
    const views = this.viewsIn(view, isRtl);
    const further = views.flatMap((each) => this.read(each, isInStop || isStop(view), isRtl));
    if (isStop(view)) return [this.wordsOf(view, isRtl) || (views.length ? '' : 'unlabelled'), ...further];
    return isInStop ? further : [ownWords(view), ...further];
  }

  /** Says what a live region shows when that changes. */
  hear({ view }: Place, before?: Place) {
    if (isFrame(view)) this.filled.add(view.tag);
    const wordsIn = (region?: View) =>
      region?.props.accessibilityLiveRegion === 'polite' && keepsViews(region) ? this.wordsOf(region) : '';
    const words = wordsIn(view);
    if (!words || words === wordsIn(before?.view)) return;
    const path = this.drawn.path(view.tag).map((place) => place.view);
    if (!path.some(isHidden) && this.filled.has(path.find(isFrame)?.tag ?? 0)) this.device.said.push(words);
  }
}
