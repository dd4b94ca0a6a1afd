import { type Href, router } from 'expo-router';
import { masjidTimesDoor } from '@/core/masjid/in-force';
import type { ReaderParams } from '@/core/reader/params';
import { settings } from './settings';

/** Returns to a tab or another open screen, and closes the screens above it. */
export function openPlace(href: Href) {
  if (router.canDismiss()) router.dismissTo(href);
  else router.navigate(href);
}

/** Goes back, or to the home screen if there is nothing to go back to. */
export function goBackOrHome() {
  if (router.canGoBack()) router.back();
  else router.replace('/');
}

export const openReader = (params: ReaderParams) => router.push({ pathname: '/surah/[n]', params });

/** Opens the screen on which the followed masjid's times are set. */
export function openMasjidTimes() {
  const door = masjidTimesDoor(settings.read());
  if (door === '/masjid') openPlace(door);
  else router.push(door);
}

let masjidFromTop = false;

/** Opens the masjid tab scrolled to the top, without search text. */
export function openMasjidFromTop() {
  masjidFromTop = true;
  if (router.canDismiss()) router.dismissTo('/masjid');
  else router.replace('/masjid');
}

/** Whether the tab should start from its top. True only once for each `openMasjidFromTop`. */
export function takeMasjidFromTop() {
  const asked = masjidFromTop;
  masjidFromTop = false;
  return asked;
}
