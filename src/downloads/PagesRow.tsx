import { pagesBytes, pagesRow } from '@/core/content/download-rows';
import { PAGE_FONTS_BYTES } from '@/core/reader/page-font-files';
import { useConnected, useIsWaitingForWifi, wifiGate } from '@/src/content/wifi-gate';
import { pageFonts, useAllPages } from '@/src/reader/page-fonts';
import { useI18n } from '@/src/ui/i18n';
import { DownloadRow } from './DownloadRow';
import { PAGES_ID } from './PagesDownloadResumer';
import type { RemoveTap } from './use-remove-tap';

const controls = {
  running: () => ['running', 'failed'].includes(pageFonts.allPagesState().status),
  start: pageFonts.fetchAllPages,
  stop: pageFonts.stopAllPages,
};

/** The printed pages of the mushaf. Each page is a font. */
export function PagesRow({ freeBytes, remove }: { freeBytes: number | null; remove: RemoveTap }) {
  const i18n = useI18n();
  const pages = { ...useAllPages(), bytes: PAGE_FONTS_BYTES };
  const online = useConnected();
  const waitingWifi = useIsWaitingForWifi(PAGES_ID);
  const armed = remove.armed === PAGES_ID;
  const view = pagesRow({ ...pages, online, waitingWifi, freeBytes, armed }, i18n);
  return (
    <DownloadRow
      title={i18n.t('downloads.pages')}
      mark={{ icon: 'book' }}
      view={view}
      onTap={() => wifiGate.onTap(view.action, PAGES_ID, pagesBytes(pages).missing, controls)}
      onRemove={() => remove.tap(PAGES_ID, pageFonts.removeAllPages)}
      testID="downloads.pages"
    />
  );
}
