import type { Screen } from '../screen';
import { BAR, isCentredTitle, TITLE_BAR, TITLE_LEFT } from '../screen/android-style';
import { fontOf } from '../screen/fonts';
import type { Place } from '../screen/layout';
import { DENSITY, type Piece } from '../screen/text';
import { isText, isWindow, type View } from '../screen/view';
import { frameOf } from './frame';
import { colorOf, css, lengthOf, plain, tag } from './html';
import { svgOf } from './svg';

type Props = View['props'];

/** Views that show nothing but those inside. */
const HOLDERS =
  /^(Window|RCT(View|ModalHostView|ScrollView)|AndroidHorizontalScroll|RNS|RNC|RNGestureHandler)/;

const LOOK = `
  body { margin: 0; background: black }
  div { position: absolute; box-sizing: border-box; isolation: isolate }
  svg { position: absolute; overflow: visible }
  text { white-space: pre; text-anchor: middle; text-rendering: geometricPrecision; unicode-bidi: plaintext }
  img { width: 100%; height: 100% }
  .unknown { border: 1px solid magenta; font: 10px sans-serif; color: magenta; display: grid; place-content: center }`;

/** Writes what the screen shows as a web page. `sourceOf` gives a file or a picture an address there. */
export function pageOf(screen: Screen, sourceOf: (address: string) => string): string {
  const { drawn, layout, lists } = screen;
  const families = new Set<string>();

  /** `from` is where the content of the view around begins. */
  const draw = (place: Place | undefined, from = [0, 0]): string => {
    if (!place) return '';
    const { view, at, box } = place;
    const { props } = view;
    if (props.opacity === 0 || props.activityState === 0 || screen.isCovered(view)) return '';
    const [left, top] = box.border;
    const inside = box.inside.filter((each) => !isWindow(each.view));
    const start = [left, top + (lists.get(view.tag)?.offset ?? 0)];
    const [width, height] = box.size;
    const frame = { left: at[0] - from[0], top: at[1] - from[1], width, height, ...frameOf(props) };
    const views = inside.map((each) => draw(each, start));
    return tag('div', contentOf(place) + views.join(''), { style: css({ ...frame, ...fadingOf(view) }) });
  };

  const contentOf = (place: Place): string => {
    const { view } = place;
    const { name, props } = view;
    if (isText(view)) return textOf(place);
    if (name === 'RNSVGSvgViewAndroid') return svgOf(view);
    if (name === 'RNSScreenStackHeaderConfig') return titleOf(view);
    if (name === 'RCTImageView' || name.endsWith('_ExpoImage')) return imageOf(props);
    if (HOLDERS.test(name)) return '';
    return tag('div', plain(name.replace(/^.*_/, '')), { class: 'unknown', style: 'inset:0' });
  };

  const fadingOf = ({ tag, props }: View) => {
    const { start = 0, end = 0 } = (props.fadingEdgeLength ?? {}) as { start?: number; end?: number };
    const list = lists.get(tag);
    if (!list || start + end === 0) return {};
    const [above, below] = [Math.min(start, list.offset), Math.min(end, list.rest)];
    return { mask: `linear-gradient(#0000, #000 ${above}px calc(100% - ${below}px), #0000)` };
  };

  /** Writes each line where Android puts it. */
  const textOf = (place: Place) => {
    const { pieces, words, lines } = layout.textIn(place, drawn.isRtl(place.view.tag));
    if (!words) return '';
    // Android puts half of the space between letters before each one, a browser all of it behind.
    const shift = (pieces[0].spacing * pieces[0].size) / 2;
    const written = lines.map(({ from, to, left, baseline, width, isCut }) => {
      const parts = partsOf(pieces, from, from + words.slice(from, to).trimEnd().length, isCut);
      return tag('text', parts, { x: left + width / 2 + shift, y: baseline });
    });
    const [left, top] = place.box.border;
    const look = { style: css({ left: -left, top: -top }), viewBox: `0 0 ${DENSITY} ${DENSITY}` };
    return tag('svg', written.join(''), { ...look, width: 1, height: 1 });
  };

  const partsOf = (pieces: Piece[], from: number, to: number, isCut: boolean) => {
    let at = 0;
    const parts = pieces.map(({ words, props, size, spacing }) => {
      const endsHere = at < to && to <= at + words.length;
      const part = words.slice(Math.max(0, from - at), Math.max(0, to - at)) + (isCut && endsHere ? '…' : '');
      at += words.length;
      const { color, fontVariant, textDecorationLine, textShadowColor, textShadowRadius = 0 } = props;
      const style = {
        fill: colorOf(color ?? 0xff000000),
        'font-family': familyOf(props.fontFamily),
        'font-size': size,
        'font-variant': (fontVariant as string[] | undefined)?.join(' '),
        'letter-spacing': spacing * size || null,
        'text-decoration': textDecorationLine,
        'text-shadow':
          textShadowColor == null ? null : `0 0 ${textShadowRadius}px ${colorOf(textShadowColor)}`,
      };
      return part && tag('tspan', plain(part), { style: css(style) });
    });
    return parts.join('');
  };

  const familyOf = (family: unknown) => {
    families.add(String(family));
    return `'${family}'`;
  };

  /** Android's own bar above a screen. */
  const titleOf = ({ props, children }: View) => {
    const { title, titleColor, titleFontFamily, titleFontSize, backgroundColor, consumeTopInset } = props;
    const above = consumeTopInset ? BAR : 0;
    const bar = {
      top: -above,
      width: '100%',
      height: TITLE_BAR + above,
      background: colorOf(backgroundColor),
    };
    const font = `${titleFontSize}px/${TITLE_BAR}px ${familyOf(titleFontFamily)}`;
    const words = { font, color: colorOf(titleColor), 'white-space': 'pre' };
    return (
      tag('div', '', { style: css(bar) }) +
      tag('div', '←', { style: css({ ...words, left: 20 }) }) +
      tag('div', children.some(isCentredTitle) ? '' : plain(title), {
        style: css({ ...words, left: TITLE_LEFT }),
      })
    );
  };

  const imageOf = ({ source, contentFit, resizeMode, contentPosition }: Props) => {
    const [{ uri = '' } = {}] = [source ?? []].flat() as { uri?: string }[];
    const { left = '50%', top = '50%' } = (contentPosition ?? {}) as Record<string, unknown>;
    const fit = String(contentFit ?? resizeMode ?? 'cover').replace('stretch', 'fill');
    const style = css({ 'object-fit': fit, 'object-position': `${lengthOf(left)} ${lengthOf(top)}` });
    return (
      uri && tag('img', '', { src: sourceOf(uri), alt: uri, style, onerror: "this.className = 'unknown'" })
    );
  };

  const windows = [
    drawn.of(-1),
    ...screen
      .all()
      .filter(isWindow)
      .map(({ tag }) => drawn.of(tag)),
  ];
  const views = windows.map((window) => draw(window));
  const fonts = Array.from(
    families,
    (family) => `@font-face { font-family: "${family}"; src: url(${sourceOf(fontOf(family).path)}) }`,
  );
  return `<!doctype html><style>${LOOK}${fonts.join('')}</style>${views.join('')}`;
}
