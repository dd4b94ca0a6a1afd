import { useEffect } from 'react';
import { onContentList, reciterPack, translationVoice } from '@/core/content/list';
import { log } from '@/core/document/log';
import { rescan, voiceDownloads, voices } from '@/src/content/voices';
import { onForeground } from '@/src/platform/app-state';
import { car } from '@/src/platform/car';
import type { Car } from '@/src/platform/car.types';
import { quran } from '@/src/player/quran';
import { device } from '@/src/state/records';
import { settings } from '@/src/state/settings';
import { stored } from '@/src/state/stored';
import { syncCarLibrary } from './library-file';
import { CarLink } from './link';

/** Keeps the player in the car and the app in step, in a build that has one. */
export function CarSync() {
  useEffect(() => (car ? link(car) : undefined), []);
  return null;
}

/** Changes come in bunches: files of a download, ayahs that are skipped. */
const GATHER_MS = 1000;

function link(module: Car): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let writing: Promise<void> = Promise.resolve();
  const write = () => {
    writing = writing
      .then(() => syncCarLibrary(() => carLink.heardStamp))
      .catch((error) => log('car-library-error', error));
  };
  const writeSoon = () => {
    clearTimeout(timer);
    timer = setTimeout(write, GATHER_MS);
  };
  const carLink = new CarLink({
    car: module,
    lastPlaceAt: stored('velmo.car.applied'),
    lastVoiceAt: stored('velmo.car.voiceApplied'),
    heardAt: stored('velmo.car.heardAt'),
    settings,
    onChange: writeSoon,
    now: Date.now,
    onNewFiles: rescan,
  });

  const isReciting = () => quran.read().player.status === 'playing' && !quran.read().player.prelude;
  let reciting = isReciting();
  const playerMoved = () => {
    const before = reciting;
    reciting = isReciting();
    if (reciting && !before) carLink.recitationStarted();
  };
  let files = voices.read().storeVersion;
  const filesMoved = () => {
    if (voices.read().storeVersion === files) return;
    files = voices.read().storeVersion;
    writeSoon();
  };

  /** Asks the server for the sizes and addresses of the voices' files. */
  const askForFiles = () => {
    const packs = [reciterPack(settings.read().quran.reciter), translationVoice()];
    const unknown = packs.filter((pack) => pack && !voiceDownloads.cachedManifest(pack.id));
    for (const pack of unknown)
      if (pack) void voiceDownloads.manifest(pack).then((told) => told && writeSoon());
  };
  let reciter = settings.read().quran.reciter;
  const settingsMoved = () => {
    carLink.settingsMoved();
    if (settings.read().quran.reciter === reciter) return;
    reciter = settings.read().quran.reciter;
    askForFiles();
  };

  const places = module.addListener('carPlace', carLink.takePlace);
  const stops = [
    settings.subscribe(settingsMoved),
    device.subscribe(writeSoon),
    voices.subscribe(filesMoved),
    quran.subscribe(playerMoved),
    onContentList(writeSoon),
    onForeground((active) => active && carLink.takeFromCar()),
    () => places.remove(),
  ];
  carLink.takeFromCar();
  askForFiles();
  return () => {
    clearTimeout(timer);
    for (const stop of stops) stop();
  };
}
