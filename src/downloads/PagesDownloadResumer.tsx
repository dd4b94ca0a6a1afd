import { useDownloadResumer, wifiGate } from '@/src/content/wifi-gate';
import { pageFonts } from '@/src/reader/page-fonts';

/** The download's id at the Wi-Fi gate. */
export const PAGES_ID = 'pages';

/** Resumes the download of all pages if it has lost its connection. */
export function PagesDownloadResumer() {
  useDownloadResumer(() => {
    if (!wifiGate.isWaiting(PAGES_ID)) pageFonts.resumeAllPages();
  });
  return null;
}
