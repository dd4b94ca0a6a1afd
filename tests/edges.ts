/** Finds layout faults on a screen: overlapping or cut-off texts, and what is too small to read or touch. */
import type { Page } from '@playwright/test';

/**
 * The smallest allowed size of a text, and of a touch area, in px; and the length from which a text may end in dots.
 */
export const LEAST = { text: 11, touch: 44, opening: 80 };

/** The faults of a screen, scrolled to its top and to its end, each in a few words. */
export async function faults(page: Page) {
  const found: string[] = [];
  for (const end of [false, true]) {
    await page.evaluate(settle, end);
    found.push(...(await page.evaluate(measure, LEAST)));
  }
  return [...new Set(found)];
}

/** Scrolls all lists to their top or end, and waits until nothing moves. */
async function settle(end: boolean) {
  for (const node of Array.from(document.querySelectorAll('*')))
    if (/auto|scroll/.test(getComputedStyle(node).overflowY)) node.scrollTop = end ? node.scrollHeight : 0;
  const tops = () =>
    Array.from(document.querySelectorAll('[dir]'), (text) => text.getBoundingClientRect().top).join();
  for (let before = ''; before !== tops(); ) {
    before = tops();
    await new Promise((next) => setTimeout(next, 40));
  }
}

/** Runs in the page, so it can't use anything outside. */
function measure(least: typeof LEAST) {
  type Box = Pick<DOMRect, 'left' | 'top' | 'right' | 'bottom'>;
  const shared = (a: Box, b: Box) => ({
    left: Math.max(a.left, b.left),
    top: Math.max(a.top, b.top),
    right: Math.min(a.right, b.right),
    bottom: Math.min(a.bottom, b.bottom),
  });
  const seen = ({ left, top, right, bottom }: Box) => right - left > 1 && bottom - top > 1;
  const lost = (part: Box, whole: Box) =>
    Math.max(
      part.left - whole.left,
      part.top - whole.top,
      whole.right - part.right,
      whole.bottom - part.bottom,
    ) > 1.5;
  const shown = (node: Element) =>
    node.checkVisibility({ opacityProperty: true, visibilityProperty: true }) &&
    !node.closest('[inert], [role="alert"]'); // a toast may cover anything
  const scrolls = (node: Element) =>
    /auto|scroll/.test(getComputedStyle(node).overflow) &&
    (node.scrollHeight > node.clientHeight + 1 || node.scrollWidth > node.clientWidth + 1);

  /**
   * The visible part of a box, and whether it is cut off in a way that no scrolling reveals. `ever` is its part that is
   * visible after scrolling there.
   */
  function within(node: Element, whole: Box) {
    let box = whole;
    let cut = false;
    let free = false;
    let list: Element | null = null;
    let inList: Box | null = null;
    for (let parent: Element | null = node; parent; parent = parent.parentElement) {
      const { overflow, textOverflow, webkitLineClamp } = getComputedStyle(parent);
      if (overflow === 'visible') continue;
      free ||= scrolls(parent);
      if (!list && scrolls(parent) && parent.scrollHeight > parent.clientHeight + 1) {
        list = parent;
        inList = box;
      }
      const left = shared(box, parent.getBoundingClientRect());
      const dots = textOverflow === 'ellipsis' || webkitLineClamp !== 'none';
      cut ||= !free && !dots && lost(left, box);
      box = left;
    }
    const left = shared(box, new DOMRect(0, 0, innerWidth, innerHeight));
    return { box: left, cut: cut || (!free && lost(left, box)), list, ever: inList ?? left };
  }

  const pen = document.createElement('canvas').getContext('2d') as CanvasRenderingContext2D;
  /** The boxes of a text's lines, only as high as the letters. */
  function lines(text: Text) {
    const parent = text.parentElement as Element;
    const node = parent.closest('[dir]') ?? parent; // words that stay together have their own element
    const words = text.data.trim();
    const { fontWeight, fontSize, fontFamily, textTransform } = getComputedStyle(parent);
    pen.font = `${fontWeight} ${fontSize} ${fontFamily}`;
    const ink = pen.measureText(textTransform === 'uppercase' ? words.toUpperCase() : words);
    const range = document.createRange();
    range.selectNodeContents(text);
    return Array.from(range.getClientRects(), ({ left, right, top }) => {
      const base = top + ink.fontBoundingBoxAscent;
      const whole = {
        left,
        right,
        top: base - ink.actualBoundingBoxAscent,
        bottom: base + ink.actualBoundingBoxDescent,
      };
      return { node, words, size: Number.parseFloat(fontSize), ...within(node, whole) };
    }).filter(({ ever }) => seen(ever));
  }

  /** Whether a text is a sticky heading with its own background. */
  function covers(text: Element, list: Element) {
    const around: CSSStyleDeclaration[] = [];
    for (let node: Element | null = text; node && node !== list; node = node.parentElement)
      around.push(getComputedStyle(node));
    return (
      around.some(({ position }) => position === 'sticky') &&
      around.some(({ backgroundColor }) => /^rgb\(/.test(backgroundColor))
    );
  }

  /** Allows a list to scroll under fixed elements, but not its first text at the top nor its last one at the end. */
  function passes(list: Element | null, other: Element, { top, bottom }: Box) {
    if (!list) return false;
    if (list.contains(other)) return list.scrollTop > 1 && covers(other, list);
    const frame = list.getBoundingClientRect();
    const left = list.scrollHeight - list.clientHeight - list.scrollTop;
    return top + bottom < frame.top + frame.bottom ? list.scrollTop > 1 : left > 1;
  }

  /** Whether a short text is cut off with dots. Longer ones may be. */
  function endsInDots(node: Element) {
    const { textOverflow, webkitLineClamp } = getComputedStyle(node);
    return (
      (node.textContent ?? '').length < least.opening &&
      ((textOverflow === 'ellipsis' && node.scrollWidth > node.clientWidth + 1) ||
        (webkitLineClamp !== 'none' && node.scrollHeight > node.clientHeight + 4))
    );
  }

  /** Compares only within a card, since unmeasured rows of a long list may be anywhere. */
  function onOneCard(a: Element, b: Element) {
    let card: Element | null = a;
    while (card && !card.contains(b)) card = card.parentElement;
    return a !== b && card !== null && card.clientHeight < innerHeight / 2;
  }

  /** Reads `hitSlop` from the React component, since a browser doesn't know it. */
  function margins(node: Element) {
    type Fiber = { return: Fiber | null; memoizedProps: { hitSlop?: number | Partial<Box> } | null };
    const key = Object.keys(node).find((each) => each.startsWith('__reactFiber')) ?? '';
    let fiber: Fiber | null = (node as unknown as Record<string, Fiber>)[key] ?? null;
    for (let up = 0; up < 3 && fiber && !fiber.memoizedProps?.hitSlop; up++) fiber = fiber.return;
    const slop = fiber?.memoizedProps?.hitSlop ?? 0;
    const {
      left = 0,
      top = 0,
      right = 0,
      bottom = 0,
    } = typeof slop === 'number' ? { left: slop, top: slop, right: slop, bottom: slop } : slop;
    return { across: left + right, down: top + bottom };
  }

  // Checks only the sheet if one is open.
  const screen = document.querySelector('[data-testid="sheet.panel"]') ?? document.body;
  const walk = document.createTreeWalker(screen, NodeFilter.SHOW_TEXT);
  const texts: Text[] = [];
  while (walk.nextNode()) texts.push(walk.currentNode as Text);
  const all = texts
    .filter(
      // Some fonts draw whole names as one private character.
      ({ data, parentElement }) => /[\p{L}\p{N}\p{Co}]/u.test(data) && parentElement && shown(parentElement),
    )
    .filter(({ data }) => data !== '\ue000') // the frame around a surah's name
    .filter(({ parentElement }) => !parentElement?.closest('[aria-label^="Ruku "]')) // figures inside a letter
    .flatMap(lines);
  const read = all.flatMap(({ node, words, size, cut, box, list, ever }, at) => [
    ...(cut ? [`cut: ${words}`] : []),
    ...(endsInDots(node) ? [`ends in dots: ${node.textContent}`] : []),
    // A card that is shared as a picture is larger there.
    ...(size < least.text && !node.closest('[role=img]') ? [`${size} px: ${words}`] : []),
    ...all.slice(at + 1).flatMap((other) => {
      const both = shared(box, other.box);
      if (!seen(both) && seen(shared(ever, other.ever)) && onOneCard(node, other.node))
        return [`on each other: ${words} / ${other.words}`];
      const apart = other.node === node || !seen(both);
      if (apart || passes(list, other.node, both) || passes(other.list, node, both)) return [];
      return [`on each other: ${words} / ${other.words}`];
    }),
  ]);

  const touched = screen.querySelectorAll(
    'button, a, input, [role=button], [role=link], [role=tab], [role=switch], [role=checkbox], [role=radio]',
  );
  const small = Array.from(touched).flatMap((node) => {
    if (node.closest('[data-testid="hifz.map"]')) return []; // a map of thirty parts is necessarily small
    const frame = node.getBoundingClientRect();
    if (!shown(node) || !seen(within(node, frame).ever)) return [];
    const { across, down } = margins(node);
    const [width, height] = [frame.width + across, frame.height + down].map(Math.round);
    if (Math.min(width, height) >= least.touch) return [];
    return [`${width} x ${height} px to touch: ${node.getAttribute('aria-label') ?? node.textContent}`];
  });
  return [...read, ...small];
}
