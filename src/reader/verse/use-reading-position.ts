import { useRef, useState } from 'react';
import { clamp } from '@/core/numbers';
import { TOP_AYAH_SHOWN, type VerticalSpan } from '@/core/reader/verse-list';
import { afterLayout } from '@/src/platform/after-layout';
import { useLayoutOnChange } from '@/src/ui/use-on-change';
import type { MeasuredList } from './use-measured-list';
import { type Rows, screenRect } from './use-rows';

type Reading = {
  cursor: number;
  heard: { ayah: number };
  /** The list follows the recitation. */
  following: boolean;
  /** Changes whenever the text is drawn differently. */
  text: unknown;
  /** The width of the window. Turning the phone breaks the lines differently. */
  width: number;
};

/**
 * Knows which ayah the user is reading. Scrolls the list only to return to the same line when the text is drawn
 * differently.
 */
export function useReadingPosition(rows: Rows, list: MeasuredList, reading: Reading) {
  const { cursor, heard, following, text, width } = reading;
  const { elements } = rows;
  /** `first` is the ayah at the top. `read` is the playing or the chosen ayah if it is on the screen, else `first`. */
  const [position, setPosition] = useState({ first: rows.from, read: rows.from });
  /** Where in the ayah `read` the top of the visible part lies. */
  const spot = useRef<Spot | null>(null);
  /** The width of the list for which `spot` holds. */
  const spotWidth = useRef(0);
  /** How many returns to `spot` the phone hasn't drawn yet. Until then it may measure the old layout: `spot` stays. */
  const returns = useRef(0);

  const update = () => {
    if (returns.current > 0) return position.read;
    const band = list.band();
    const first = firstBelow(band.top, rows, position.first);
    const isSeen = (ayah: number) => {
      const row = screenRect(elements.get(ayah));
      return row !== null && row.top > band.top - TOP_AYAH_SHOWN && row.top < band.bottom;
    };
    const read = [following ? heard.ayah : 0, cursor].find(isSeen) ?? first;
    spot.current = spotAt(band, read, elements.get(read));
    if (first !== position.first || read !== position.read) setPosition({ first, read });
    return read;
  };
  const returnToSpot = () => {
    spotWidth.current = list.width();
    const band = list.band();
    const line = spot.current && lineOf(spot.current, band, elements.get(spot.current.ayah));
    if (line === null || (Math.abs(line - band.top) <= 1 && returns.current === 0)) return;
    returns.current += 1;
    list.bringToTop(line);
    afterLayout(() =>
      afterLayout(() => {
        returns.current -= 1;
      }),
    );
  };
  const returnIfTurned = () => {
    const turned = Math.abs(list.width() - spotWidth.current) > 2;
    if (turned) returnToSpot();
    return turned;
  };

  useLayoutOnChange([text, width], returnToSpot);
  // Not when ayahs are added above: the list moves along with them, but the phone tells so only by a scroll event.
  useLayoutOnChange([rows.epoch, cursor, heard.ayah, list], () => {
    if (!returnIfTurned()) update();
  });

  return {
    ...position,
    /** Measures the position again. Returns the ayah that is read. */
    update,
    /**
     * Returns to the line if the phone was turned since it was measured, and tells whether it was. A scroll by the
     * browser or ayahs added above can come before the window reports its new width; `update` would lose the line.
     */
    returnIfTurned,
    /** The last ayah whose Arabic is on the screen to its end. */
    lastSeen: () => {
      const { bottom } = list.band();
      const arabicOf = (ayah: number) => elements.get(ayah)?.firstElementChild?.children[1];
      let ayah = position.first - 1;
      while ((screenRect(arabicOf(ayah + 1))?.bottom ?? Number.POSITIVE_INFINITY) <= bottom) ayah += 1;
      return ayah;
    },
  };
}

/**
 * Where a line is in an ayah: at a `share` of the height of one of its parts, or `above` it, as a share of the visible
 * height.
 */
type Spot = { ayah: number; part: Element; share: number; above: number };

function spotAt({ top: line, bottom }: VerticalSpan, ayah: number, row: Element | undefined): Spot | null {
  const parts = Array.from(row?.firstElementChild?.children ?? []);
  const crossed = parts.find((each) => each.getBoundingClientRect().bottom > line) ?? parts.at(-1);
  if (!row || !crossed) return null;
  const part = crossed === parts[0] && crossed.getBoundingClientRect().top > line ? row : crossed;
  const { top, height } = part.getBoundingClientRect();
  const share = Math.max(0, (line - top) / height);
  return { ayah, part, share, above: Math.max(0, top - line) / Math.max(1, bottom - line) };
}

/** Where that line is now. A part that is gone has no height: the start of the ayah is used then. */
function lineOf({ part, share, above }: Spot, band: VerticalSpan, row: Element | undefined): number | null {
  const { top, height } = part.getBoundingClientRect();
  const edge = height ? top + share * height : screenRect(row)?.top;
  return edge === undefined ? null : edge - above * Math.max(1, band.bottom - band.top);
}

/** The first ayah that is visible below a line. Searches from the last one found. */
function firstBelow(line: number, { elements, from, to }: Rows, last: number): number {
  const isBelow = (ayah: number) =>
    (screenRect(elements.get(ayah))?.bottom ?? line + TOP_AYAH_SHOWN + 1) > line + TOP_AYAH_SHOWN;
  let ayah = clamp(last, from, to);
  while (ayah > from && isBelow(ayah - 1)) ayah -= 1;
  while (ayah < to && !isBelow(ayah)) ayah += 1;
  return ayah;
}
