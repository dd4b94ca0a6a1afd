import { useFocusEffect, useIsFocused } from 'expo-router';
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import type { ReadingPlace } from '@/core/document/reading';
import { paramsFor, type ReaderParams } from '@/core/reader/params';
import { listDetail } from '@/core/shell/layout';
import type { ReaderPane } from '@/src/reader/use-reader';
import { openReader } from '@/src/state/openers';
import { paneList } from '@/src/state/pane-list';
import type { ReaderPaneOpener } from '@/src/state/reader-pane';
import { settings } from '@/src/state/settings';
import { useOnChange } from '@/src/ui/use-on-change';

type SplitView = {
  /** The widths of the tab's own column and of the reader. */
  widths: { list: number; reader: number };
  params: ReaderParams;
  reader: ReaderPane;
  /** Lets the lists open places in the reader beside them. */
  opener: ReaderPaneOpener;
};

const resumeParams = (resume: ReadingPlace | null) => paramsFor(resume ?? { surah: 1, ayah: 1 });

/** Shows the reader beside the lists on a wide tablet, while the side for reading is shown; else null. */
export function useSplitView(
  isReading: boolean,
  window: { width: number; height: number },
): SplitView | null {
  const widths = useMemo(() => listDetail(window.width, window.height), [window.width, window.height]);
  const { reading, resume } = settings.use(({ quran }) => ({ reading: quran.reading, resume: quran.resume }));
  const focused = useIsFocused();
  const [visits, setVisits] = useState(0);
  useFocusEffect(useCallback(() => setVisits((count) => count + 1), []));

  const [isOpen, setIsOpen] = useState(() => widths !== null && isReading && focused);
  const [{ seq, params }, setRequest] = useState(() => ({ seq: 0, params: resumeParams(resume) }));
  const [surah, setSurah] = useState(0);
  const here = useRef<(() => ReaderParams) | null>(null);
  const showInPane = useCallback(
    (params: ReaderParams) => setRequest((before) => ({ seq: before.seq + 1, params })),
    [],
  );

  // Opens only while the tab is focused, and stays open while another screen covers it.
  const shouldOpen = widths !== null && isReading && (isOpen || focused);
  useOnChange([shouldOpen], () => {
    if (shouldOpen === isOpen) return;
    setIsOpen(shouldOpen);
    if (shouldOpen) return showInPane(resumeParams(resume));
    const place = here.current?.();
    here.current = null;
    // When the tablet is turned upright, the user reads on in the full reader.
    if (place && !widths && focused && isReading) openReader(place);
  });

  // Follows reading that went on elsewhere. The pane's own progress arrives here too, and the reader ignores it.
  const seen = useRef({ visits, reading, resume });
  useOnChange([visits, reading, resume, isOpen], () => {
    const before = seen.current;
    seen.current = { visits, reading, resume };
    if (!isOpen || before.visits === 0) return;
    if (visits !== before.visits || reading !== before.reading)
      showInPane({ ...resumeParams(resume), keep: '1' });
    else if (resume !== before.resume && focused) showInPane({ ...resumeParams(resume), keep: 'late' });
  });

  const list = isOpen && focused && widths ? widths.list : null;
  useEffect(() => {
    paneList.set(list);
    return () => paneList.set(null);
  }, [list]);

  const reader = useMemo((): ReaderPane => ({ seq, onSurah: setSurah, onWhole: openReader, here }), [seq]);
  const opener = useMemo(
    (): ReaderPaneOpener => ({ open: (...place) => showInPane(paramsFor(...place)), surah }),
    [showInPane, surah],
  );
  return isOpen && widths ? { widths, params, reader, opener } : null;
}
