import { useEffect } from 'react';
import { quranPacks } from '@/core/content/list';
import { stored } from '@/src/state/stored';
import { voiceControls, voiceDownloads, voiceKey, voices } from './voices';
import { useDownloadResumer, wifiGate } from './wifi-gate';

/** Ids of voices whose download isn't finished. */
const unfinished = stored('velmo.downloads.voices');

/** Resumes the downloads that were running when the app was closed, or that lost their connection. */
export function VoiceDownloadResumer() {
  useEffect(() => {
    for (const id of unfinished.read()) {
      const pack = quranPacks().find((each) => each.id === id);
      if (pack) void wifiGate.resumeWhenAllowed(voiceKey(id), voiceControls(pack));
    }
    return voices.subscribe(saveUnfinished);
  }, []);
  useDownloadResumer(() => {
    for (const pack of quranPacks()) {
      const { whole, status } = voiceDownloads.progress(pack.id);
      if (whole && status === 'offline') voiceDownloads.start(pack);
    }
  });
  useEffect(() => wifiGate.subscribe(saveUnfinished), []);
  return null;
}

/** Saves which downloads to resume: all but those that finished or that the user stopped. */
function saveUnfinished() {
  const going = voiceDownloads.wholeVoices();
  const waiting = quranPacks().flatMap(({ id }) => (wifiGate.isWaiting(voiceKey(id)) ? [id] : []));
  const failed = (id: string) => ['offline', 'full', 'error'].includes(voiceDownloads.progress(id).status);
  unfinished.update((ids) => {
    const next = [...new Set([...ids.filter(failed), ...waiting, ...going])];
    return next.join() === ids.join() ? ids : next;
  });
}
