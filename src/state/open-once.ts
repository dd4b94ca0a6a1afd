import { type Href, router, useNavigationContainerRef } from 'expo-router';
import { useEffect } from 'react';
import { showsAddress } from '@/core/shell/stack';
import { closeModals } from '@/src/platform/open-modals';
import { openPlace } from './openers';

let navigation: ReturnType<typeof useNavigationContainerRef> | null = null;

/** Lets `openOnce` see which screens are open. */
export function useOpenScreens() {
  const container = useNavigationContainerRef();
  useEffect(() => {
    navigation = container;
  }, [container]);
}

/**
 * Opens what a link, a widget or a notice leads to, so that one step back leads out of it however many were tapped: if
 * the front screen is of that kind, it shows the new place. Closes the sheets, and a modal screen such as the adhan.
 */
export function openOnce(href: Href) {
  closeModals();
  const stack = navigation?.getRootState()?.routes[0].state; // the router's own state lies around it
  const isModal = 'presentation' in (navigation?.getCurrentOptions() ?? {}); // from `over` of its route
  const front = stack?.routes.at(isModal ? -2 : -1)?.name ?? '';
  const address = typeof href === 'string' ? href : href.pathname;
  if (['(tabs)', front].some((route) => showsAddress(route, address))) return openPlace(href);
  if (isModal) router.back();
  router.navigate(href);
}

/** The router calls this for each link before it opens it. Null leaves the link to the app. */
export function redirectSystemPath({ path, initial }: { path: string; initial: boolean }): string | null {
  if (initial || !navigation?.isReady() || !path.startsWith('velmo:')) return path;
  openOnce(path.replace(/^velmo:\/*/, '/') as Href);
  return null;
}
