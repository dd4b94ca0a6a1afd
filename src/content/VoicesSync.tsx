import { useEffect } from 'react';
import { quranPacks } from '@/core/content/list';
import { stored } from '@/src/state/stored';
import { voiceControls, voiceDownloads, voiceKey, voices } from './voices';
import { gate } from './wifi-gate';

/** The voices that were wanted as a whole and aren't here yet. */
const unfinished = stored('velmo.downloads.voices');

/** Goes on with what was being downloaded when the app was closed. */
export function VoicesSync() {
  useEffect(() => {
    for (const id of unfinished.read()) {
      const pack = quranPacks().find((each) => each.id === id);
      if (pack) void gate.goOn(voiceKey(id), voiceControls(pack));
    }
    return voices.subscribe(note);
  }, []);
  return null;
}

/** Whoever stops a download has done with it; the network, a full phone and the gate only put it off. */
function note() {
  const going = voiceDownloads.whole();
  const putOff = (id: string) =>
    gate.isWaiting(voiceKey(id)) || ['offline', 'full', 'error'].includes(voiceDownloads.progress(id).status);
  unfinished.update((ids) => {
    const next = [...ids.filter((id) => !going.includes(id) && putOff(id)), ...going];
    return next.join() === ids.join() ? ids : next;
  });
}
