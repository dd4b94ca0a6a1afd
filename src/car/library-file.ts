import { type CarPackInput, carCues, carLibrary } from '@/core/car/library';
import type { HeardStamp } from '@/core/car/place';
import { reciterPack, translationVoice } from '@/core/content/list';
import type { QuranPack } from '@/core/content/terms';
import { log } from '@/core/document/log';
import { PACK_SERVER } from '@/core/text/addresses';
import { hasVoiceFile, recitationDir, voiceDownloads } from '@/src/content/voices';
import { files } from '@/src/platform/files';
import type { FilePath } from '@/src/platform/files.types';
import { rest } from '@/src/platform/rest';
import { timings } from '@/src/player/timings';
import { device } from '@/src/state/records';
import { settings } from '@/src/state/settings';
import { phoneTexts } from '@/src/state/texts';

const LIBRARY = 'documents/car/library.json';
const NEXT = 'documents/car/library.json.tmp';
const cuesFile = (pack: string): FilePath => `documents/car/cues-${pack}.json`;

/** Writes the file with all that the car's player needs to play while the app is closed. */
export async function syncCarLibrary(stamp: () => HeardStamp | null) {
  const chosen = settings.read();
  const spoken = translationVoice();
  const recitation = await packInput(reciterPack(chosen.quran.reciter));
  const translation = spoken && (await packInput(spoken));
  const library = carLibrary({
    settings: settings.read(),
    device: device.read(),
    i18n: phoneTexts(),
    now: new Date(),
    server: PACK_SERVER,
    recitation,
    translation,
    stamp: stamp(),
  });
  writeWhole(LIBRARY, JSON.stringify(library));
}

async function packInput(pack: QuranPack): Promise<CarPackInput> {
  const manifest = voiceDownloads.cachedManifest(pack.id);
  const has = (name: string) => hasVoiceFile(pack.id, name);
  return {
    pack,
    manifest,
    folder: files.address(recitationDir(pack.id)),
    cues: await writeCarCues(pack.id),
    has,
  };
}

/** The timings that were written in this run. */
const written = new Map<string, unknown>();

async function writeCarCues(pack: string): Promise<string> {
  const file = cuesFile(pack);
  const known = (await timings.open(pack)) ? timings.read(pack) : null;
  if (!known) return '';
  if (written.get(pack) !== known) {
    writeWhole(file, JSON.stringify(carCues(known)));
    written.set(pack, known);
    await rest();
  }
  return files.address(file);
}

/** The car may read at any moment: it finds the old file or the new one, never half of either. */
function writeWhole(path: FilePath, text: string) {
  try {
    files.writeText(NEXT, text);
    files.move(NEXT, path);
  } catch (error) {
    log('car-library-move', error);
    files.writeText(path, text);
  }
}
