import type { TextTable } from './i18n';

const ONLY = 'only for pages opened over https';

/** What the app says on such a page instead: there a browser hides the place, the microphone and its safe storage. */
export const withoutHttps: TextTable = {
  'firstRun.adhan.body.denied': `Your browser shows notifications ${ONLY}. Here Velmo can’t call the adhan.`,
  'firstRun.place.deniedOpen': `Your browser finds your location ${ONLY}. Search for your city instead.`,
  'hifzLesson.note.noMic': `Your browser opens the microphone ${ONLY}, so the listener cannot count. Tap Recited each time you recite it correctly.`,
  'hifzR2.find.noMic': `Velmo cannot hear you: your browser opens the microphone ${ONLY}. Choose a portion.`,
  'kit.browserSettings': `Your browser allows this ${ONLY}, or on the computer itself at localhost.`,
  'listen.micDenied': `Your browser opens the microphone ${ONLY}.`,
  'location.denied': `Your browser finds your location ${ONLY}. Search for your city instead.`,
  'masjidAdd.where.here.failed': `Your browser finds your location ${ONLY}. Type the address instead.`,
  'qibla.noCompass': `Your browser opens the compass ${ONLY}. Face {degrees}° from north (clockwise from north).`,
  'sound.notifyOff': `Your browser shows notifications ${ONLY}, so no adhan can come.`,
  'tvs.pair.saveFailed': `The TV could not be paired: your browser keeps its secret safe ${ONLY}.`,
};
