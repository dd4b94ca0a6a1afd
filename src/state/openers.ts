import { type Href, router } from 'expo-router';
import type { ReaderParams } from '@/core/reader/params';

/** Shows a tab from anywhere in the stack; the screens above it are dismissed, never piled up. */
export function openPlace(href: Href) {
  if (router.canDismiss()) router.dismissTo(href);
  else router.navigate(href);
}

/** Goes back, or to the home screen from one that was opened by itself. */
export function leaveScreen() {
  if (router.canGoBack()) router.back();
  else router.replace('/');
}

/** The home screen with this world on its stage. */
export const openHomeIn = (mode: string) => openPlace({ pathname: '/', params: { mode } });

/** The reader, at an ayah. */
export const openReader = (params: ReaderParams) => router.push({ pathname: '/surah/[n]', params });

let masjidFromTop = false;

/** The masjid tab as if it were new: without search text, scrolled to the top. */
export function openMasjidFromTop() {
  masjidFromTop = true;
  if (router.canDismiss()) router.dismissTo('/masjid');
  else router.replace('/masjid');
}

/** Whether the tab was asked to start from its top; it is told once. */
export function takeMasjidFromTop() {
  const asked = masjidFromTop;
  masjidFromTop = false;
  return asked;
}
