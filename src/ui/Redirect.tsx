import { type Href, router } from 'expo-router';
import { useEffect } from 'react';

/** Leads on to another screen. The router's own `Redirect` would put a second set of tabs over the first. */
export function Redirect({ href }: { href: Href }) {
  useEffect(() => router.dismissTo(href), [href]);
  return null;
}
