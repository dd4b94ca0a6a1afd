import { STAGE_KINDS, type StageKind } from '@/core/document/terms';

// The links by which the phone's home screen and its notices open the app.

/** Alone it opens the home. */
const APP_LINK = 'velmo://';
/** The home's parameter that names the world to show. */
export const MODE_PARAM = 'mode';

type WidgetTap = { to: 'home'; mode?: StageKind } | { to: 'verse' };

const PRAYERS: WidgetTap = { to: 'home', mode: 'prayer' };

/** Everything that can be tapped outside the app, and what it opens. */
const WIDGET_TAPS = {
  prayerWidget: PRAYERS,
  prayerActivity: PRAYERS,
  iftarActivity: PRAYERS,
  iftarNotice: PRAYERS,
  windowNoticeCountdown: PRAYERS,
  tasbihWidget: PRAYERS,
  ayahVerse: { to: 'verse' },
  ayahThoughtVerse: { to: 'verse' },
  ayahNight: { to: 'verse' },
  ayahQuestion: { to: 'home' },
  ayahEmpty: { to: 'home', mode: 'ayah' },
} as const satisfies Record<string, WidgetTap>;

type WidgetSurface = keyof typeof WIDGET_TAPS;

const homeLink = (mode: string) => `${APP_LINK}?${MODE_PARAM}=${mode}`;

/** Opens the reader at a verse like "2:255", and lets it be recited if wanted. */
export function verseLink(key: string, play = false): string {
  const [surah, ayah, more] = key.split(':');
  if (!surah || !ayah || more !== undefined) return APP_LINK;
  return `${APP_LINK}surah/${surah}?ayah=${ayah}${play ? '&play=1' : ''}&from=ayah-of-day`;
}

/** `key` is the verse that the surface shows. */
export function widgetLink(surface: WidgetSurface, key = ''): string {
  const tap: WidgetTap = WIDGET_TAPS[surface];
  if (tap.to === 'verse') return verseLink(key);
  return tap.mode ? homeLink(tap.mode) : APP_LINK;
}

/** The world that a link asks for, if the stage has it now. Anyone can write a link, so it may ask for anything. */
export const linkedMode = (value: unknown, allowed: readonly StageKind[]): StageKind | null =>
  STAGE_KINDS.find((kind) => kind === value && allowed.includes(kind)) ?? null;
