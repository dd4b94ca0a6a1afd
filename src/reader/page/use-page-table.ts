import { useEffect, useMemo, useState } from 'react';
import type { MushafPageTable } from '@/core/quran/printed-page';
import { openDocument, readDocument } from '@/src/platform/documents';

export type PageTable = MushafPageTable & { unevenAyahs: ReadonlySet<string> };

/** The lines of the printed pages, or null if they can't be loaded. */
export function usePageTable(): PageTable | null | 'coming' {
  const [state, setState] = useState<'coming' | 'there' | 'failed'>('coming');
  const pages = readDocument('mushaf-pages');
  useEffect(() => {
    if (!pages) openDocument('mushaf-pages').then((there) => setState(there ? 'there' : 'failed'));
  }, [pages]);
  const table = useMemo(() => pages && { ...pages, unevenAyahs: new Set(pages.uneven) }, [pages]);
  return table ?? (state === 'failed' ? null : 'coming');
}
