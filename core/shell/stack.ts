import type { TextKey } from '@/core/text/en';

/** How a route is shown: with its title in a header, or without one. */
export type StackRoute = {
  route: string;
  title?: TextKey;
  headerless?: true;
  over?: 'fullScreenModal' | 'transparentModal';
  noBackSwipe?: true;
};

/** The routes of the stack. One that isn't listed has a header whose title its screen sets. */
export const STACK_ROUTES: StackRoute[] = [
  { route: '(tabs)', headerless: true },
  { route: 'location', title: 'location.title' },
  { route: 'first-run', headerless: true, noBackSwipe: true },
  { route: 'masjid-page' },
  { route: 'masjid-add', title: 'masjidAdd.title' },
  { route: 'surah/[n]', headerless: true },
  { route: 'calendar', title: 'mode.calendarScreen' },
  { route: 'verse', title: 'quran.details' },
  { route: 'season' },
  { route: 'settings/[section]' },
  { route: 'time' },
  { route: 'iqamah' },
  { route: 'adhan', headerless: true, over: 'fullScreenModal' },
  { route: 'adhan-sound', headerless: true, over: 'transparentModal' },
  { route: 'fast-later', headerless: true, over: 'transparentModal' },
  { route: 'choose' },
  { route: 'car', title: 'car.title' },
  { route: 'log', title: 'more.log' },
  { route: 'listen', title: 'listen.title' },
  { route: 'downloads', title: 'downloads.title' },
  { route: 'hifz/index', title: 'hifz.title' },
  { route: 'hifz/tasmi', headerless: true },
  { route: 'hifz/session' },
  { route: 'hifz/learn', headerless: true },
  { route: 'hifz/contribute', title: 'contrib.title' },
  { route: 'pair', title: 'tvs.pair' },
  { route: 'tvs/index', title: 'tvs.title' },
  { route: 'tvs/pair', title: 'tvs.pair' },
  { route: 'tvs/[tv]' },
  { route: 'tvs/send', title: 'tvs.send.title' },
  { route: 'tvs/surah', title: 'tvs.quran.choose' },
  { route: 'tvs/settings', title: 'tvs.settings.edit' },
];
