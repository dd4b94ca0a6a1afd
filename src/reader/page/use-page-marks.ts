import { useMemo, useRef } from 'react';
import { noteKey } from '@/core/document/reading';
import { isActive } from '@/core/player/state';
import { type AyahRef, pageOf } from '@/core/quran/units';
import type { ReaderState } from '@/core/reader/state';
import { quran } from '@/src/player/quran';
import { settings } from '@/src/state/settings';
import type { PageMarks } from './marks';

const MAX_KEPT = 24;

/**
 * The marks of each page. Returns the same record as before if nothing on the page changed, so that it isn't redrawn.
 */
export function usePageMarks({ cursor, selected }: ReaderState): (page: number) => PageMarks {
  const heard = quran.use(({ player }) =>
    isActive(player) && player.surah > 0 && player.ayah > 0
      ? { surah: player.surah, ayah: player.ayah, word: player.voice === 'translation' ? 0 : player.word }
      : null,
  );
  const marked = settings.use(({ quran: { bookmarks } }) =>
    bookmarks.flatMap((mark) => (mark.page === undefined ? noteKey(mark.surah, mark.ayah) : [])),
  );
  const notes = settings.use(({ quran }) => quran.notes);
  const saved = useMemo(() => new Set(marked), [marked]);
  const given = useRef(new Map<number, PageMarks>());
  return (page) => {
    const keyOn = (at: AyahRef | null) =>
      at && pageOf(at.surah, at.ayah) === page ? noteKey(at.surah, at.ayah) : '';
    const [surah, ayah] = selected.split(':').map(Number);
    const heardHere = keyOn(heard);
    const cursorHere = keyOn(cursor);
    const next: PageMarks = {
      heard: heardHere,
      word: heardHere ? (heard?.word ?? 0) : 0,
      cursor: cursorHere === heardHere ? '' : cursorHere,
      selected: selected && keyOn({ surah, ayah }),
      saved,
      notes,
    };
    const before = given.current.get(page);
    if (before && sameMarks(before, next)) return before;
    if (given.current.size > MAX_KEPT) given.current.clear();
    given.current.set(page, next);
    return next;
  };
}

const sameMarks = (a: PageMarks, b: PageMarks) =>
  (Object.keys(a) as (keyof PageMarks)[]).every((name) => a[name] === b[name]);
