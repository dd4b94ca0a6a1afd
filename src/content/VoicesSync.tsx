import { useEffect } from 'react';
import { quranPacks } from '@/core/content/list';
import { saveDocument } from '@/core/document/store';
import { sqliteStore } from '@/src/platform/key-value';
import { persisted } from '@/src/state/persisted';
import { voiceControls, voiceDownloads, voiceKey, voices } from './voices';
import { gate } from './wifi-gate';

const UNFINISHED_KEY = 'velmo.downloads.voices';

/** The voices that were wanted as a whole and aren't here yet. */
const unfinished = persisted<readonly string[]>({
  load: readUnfinished,
  blank: () => [],
  save: (ids) => saveDocument(sqliteStore, UNFINISHED_KEY, ids),
});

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

function readUnfinished(): string[] {
  try {
    const ids: unknown = JSON.parse(sqliteStore.get(UNFINISHED_KEY) ?? '[]');
    return Array.isArray(ids) ? ids.filter((id) => typeof id === 'string') : [];
  } catch {
    return [];
  }
}
