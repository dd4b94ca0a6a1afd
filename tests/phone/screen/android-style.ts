import { isWindow, type View } from './view';

/** The height of the system's bars, above and below. */
export const BAR = 24;
/** The height of Android's own bar with a screen's title (`actionBarSize`). */
export const TITLE_BAR = 56;
/** Where a title begins beside the arrow (`abc_action_bar_content_inset_with_nav`). */
export const TITLE_LEFT = 72;

type Props = View['props'];

/** The props that count for a view's layout, with what the native side adds to them. */
export function styleOf(view: View, [width, height]: readonly [number, number]): Props {
  const { name, props } = view;
  if (name === 'Window' || isWindow(view)) return { position: 'absolute', left: 0, top: 0, width, height };
  if (name === 'RNSScreen') return { ...props, top: titleHeight(view) };
  if (name === 'RNSScreenStackHeaderConfig') return props.hidden ? { display: 'none' } : TITLE;
  if (isCentredTitle(view)) return { ...props, flexGrow: 1, marginLeft: TITLE_LEFT };
  if (name === 'AndroidTextInput') return { ...fieldPadding(props), ...props };
  return props;
}

/** Whether the app draws its title in the middle of the bar. Android then shows none itself (`ScreenStackHeaderConfig.kt`). */
export const isCentredTitle = ({ name, props }: View) =>
  name === 'RNSScreenStackHeaderSubview' && props.type === 'center';

/** How far down a screen begins, below its title. */
function titleHeight({ children }: View) {
  const title = children.find(({ name }) => name === 'RNSScreenStackHeaderConfig')?.props;
  return !title || title.hidden ? 0 : TITLE_BAR + (title.consumeTopInset ? BAR : 0);
}

/** Where the bar puts what the app adds to it. */
const TITLE = {
  position: 'absolute',
  top: -TITLE_BAR,
  left: 0,
  width: '100%',
  height: TITLE_BAR,
  paddingRight: 16,
  flexDirection: 'row',
  alignItems: 'center',
  justifyContent: 'flex-end',
};

/** What a field leaves around its text where the app says nothing (`AndroidTextInputComponentDescriptor.h`). */
function fieldPadding(props: Props) {
  const sides = [
    ['Left', 4, 'Start', 'Horizontal'],
    ['Right', 4, 'End', 'Horizontal'],
    ['Top', 10, 'Vertical'],
    ['Bottom', 11, 'Vertical'],
  ] as const;
  const open = sides.filter(([side, , ...others]) =>
    ['', side, ...others].every((name) => props[`padding${name}`] == null),
  );
  return Object.fromEntries(open.map(([side, length]) => [`padding${side}`, length]));
}
