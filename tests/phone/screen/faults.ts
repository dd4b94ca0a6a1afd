import { LEAST } from '../../edges';
import type { Screen } from '../screen';
import type { List } from './list';
import type { Rect } from './positions';
import { DENSITY, lettersReach } from './text';
import type { View } from './view';

/** A line of a text: its letters' place, as far as it is seen. */
type Line = { view: View; words: string; rect: Rect; lists: { list: List; frame: Rect }[] };

/** How far capital letters reach above the baseline, as a share of their size. */
const CAPITAL = 0.65;

/** The faults of the front window's texts, with all lists at their top and at their end, each in a few words. */
export function faultsOf(screen: Screen): string[] {
  const found = new Set<string>();
  const lists = Array.from(screen.lists.values(), (list) => ({ list, offset: list.offset }));
  for (const isAtEnd of [false, true]) {
    for (const { list } of lists) list.move(isAtEnd ? list.rest : -list.offset);
    const lines: Line[] = [];
    const visit = (view: View) => {
      const isAway = view.name === 'RNSScreen' && screen.isCovered(view);
      if (isAway || isHidden(view) || !screen.drawn.of(view.tag)) return;
      if (view.name === 'RCTText') lines.push(...linesOf(screen, view, (fault) => found.add(fault)));
      else view.children.forEach(visit);
    };
    visit(screen.frontWindow());
    const seen = lines.filter(({ rect }) => isSeen(rect));
    for (const [at, one] of seen.entries())
      for (const other of seen.slice(at + 1))
        if (one.view !== other.view && areMixed(one, other))
          found.add(`on each other: ${one.words} / ${other.words}`);
  }
  for (const { list, offset } of lists) list.move(offset - list.offset);
  return [...found];
}

const isHidden = ({ props }: View) =>
  props.opacity === 0 ||
  props.activityState === 0 ||
  props.role === 'alert' || // a toast may cover anything
  String(props.accessibilityLabel).startsWith('Ruku ') || // figures inside a letter
  (props.pointerEvents === 'none' && props.importantForAccessibility === 'no-hide-descendants');

/** The lines of a text. Tells its own faults. */
function linesOf({ drawn, layout, lists }: Screen, view: View, tell: (fault: string) => void): Line[] {
  const [place, ...around] = drawn.path(view.tag);
  const [whole, isRtl] = [drawn.rectOf(view.tag) as Rect, drawn.isRtl(view.tag)];
  const { words, lines, pieces, room, height } = layout.textIn(place, isRtl);
  if (!words || words === FRAME) return [];
  const isShort = words.length < LEAST.opening;
  const isTooLong = lines.some((line) => (line.isCut && isShort) || line.width > room[0] + DENSITY);
  if (isTooLong || height > room[1] + DENSITY) tell(`cut: ${words}`);
  if (lines.some(({ from }) => WITHIN_WORD.test(words.slice(from - 1, from + 1))))
    tell(`broken within a word: ${words}`);
  const areWhole = lines.every((line) => {
    const { above, below } = lettersReach(pieces, line);
    const under = place.box.size[1] * DENSITY - line.baseline;
    return above < line.baseline + DENSITY && below < under + DENSITY;
  });
  if (!areWhole) tell(`letters cut off: ${words}`);

  const clips = around
    .filter((each) => (each.view.props.overflow ?? 'visible') !== 'visible')
    .map(({ view: { tag, props } }) => ({ props, list: lists.get(tag), frame: drawn.rectOf(tag) as Rect }));
  const scale = (whole.right - whole.left) / place.box.size[0] / DENSITY;
  return lines.map(({ from, to, left, baseline, width }) => {
    let rect: Rect = {
      left: whole.left + scale * left,
      right: whole.left + scale * (left + width),
      top: whole.top + scale * (baseline - CAPITAL * pieces[0].size),
      bottom: whole.top + scale * baseline,
    };
    const found: Line['lists'] = [];
    let isFree = false;
    for (const { props, list, frame } of clips) {
      const seen = shared(rect, frame);
      isFree ||= props.overflow === 'scroll';
      if (list) found.push({ list, frame });
      if (!isFree && isLess(seen, rect)) tell(`cut: ${words}`);
      rect = seen;
    }
    return { view, words: words.slice(from, to).trim(), rect, lists: found };
  });
}

/** The frame around a surah's name. */
const FRAME = '\ue000';
const WITHIN_WORD = /^[\p{L}\p{N}]{2}$/u;

const shared = (one: Rect, other: Rect): Rect => ({
  left: Math.max(one.left, other.left),
  top: Math.max(one.top, other.top),
  right: Math.min(one.right, other.right),
  bottom: Math.min(one.bottom, other.bottom),
});
const isSeen = ({ left, top, right, bottom }: Rect) => right - left > 1 && bottom - top > 1;
const isLess = (part: Rect, whole: Rect) =>
  isSeen(part) &&
  Math.max(
    part.left - whole.left,
    whole.right - part.right,
    part.top - whole.top,
    whole.bottom - part.bottom,
  ) > 1.5;

function areMixed(one: Line, other: Line) {
  const both = shared(one.rect, other.rect);
  return isSeen(both) && !passes(one, other, both) && !passes(other, one, both);
}

/** Allows a list to scroll under what stands still, but not its first text at the top nor its last one at the end. */
function passes({ lists }: Line, other: Line, { top, bottom }: Rect): boolean {
  const own = lists.find(({ list }) => !other.lists.some((each) => each.list === list));
  if (!own) return false;
  return (top + bottom < own.frame.top + own.frame.bottom ? own.list.offset : own.list.rest) > 1;
}
