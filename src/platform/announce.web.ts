import type { Announce } from './announce.types';

/** Screen readers report only what changes in a region that they already know. */
const KNOWN_MS = 100;
const GONE_MS = 5000;

export const announce = ((words) => {
  const region = document.createElement('div');
  region.ariaLive = 'polite';
  region.style.cssText = 'position: absolute; width: 1px; height: 1px; clip-path: inset(50%)';
  // An open dialog silences everything behind it.
  const front = Array.from(document.querySelectorAll('dialog[open]')).at(-1) ?? document.body;
  front.append(region);
  setTimeout(() => region.append(words), KNOWN_MS);
  setTimeout(() => region.remove(), GONE_MS);
}) satisfies Announce;
