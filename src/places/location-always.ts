import { useEffect } from 'react';
import { log } from '@/core/document/log';
import type { LocationAlways } from '@/core/places/location-always';
import type { I18n } from '@/core/text/i18n';
import { useOnAppReturn } from '@/src/platform/app-state';
import { showDialog } from '@/src/platform/dialog';
import { location } from '@/src/platform/location';
import { createSharedState } from '@/src/state/shared-state';

// Whether the app may use the position while it is closed. Null until the phone was asked.

const always = createSharedState<LocationAlways | null>(null);

/** For a screen: looked up again whenever the user may have been in the phone's settings. */
export function useLocationAlways(): LocationAlways | null {
  useEffect(() => void readLocationAlways(), []);
  useOnAppReturn(readLocationAlways);
  return always.use();
}

/** Whether the position may be used while the app is closed. */
async function readLocationAlways(): Promise<boolean> {
  const read = { held: false, precise: true };
  try {
    read.held = (await location.permissionWhileClosed()).granted;
    const { granted, precise } = await location.permission();
    read.precise = !granted || precise;
  } catch (error) {
    log('follow-closed-permission', error);
  }
  always.set({ os: 'android', unavailable: false, ...always.read(), ...read });
  return read.held;
}

/** Call this after each attempt to draw the fence. */
export function reportFence(done: boolean) {
  const known = always.read();
  if (known) always.set({ ...known, unavailable: !done });
}

export type FollowClosedAnswer = 'later' | 'refused' | 'approximate' | 'granted';

/** Explains why the position is needed while the app is closed, then lets the phone ask. */
export async function askFollowClosed({ t }: I18n): Promise<FollowClosedAnswer> {
  const [body, where] = [
    t('settings.location.followClosed.ask.body'),
    t('settings.location.followClosed.ask.where.android'),
  ];
  const answer = await showDialog({
    title: t('settings.location.followClosed.ask.title'),
    message: `${body}\n\n${where}`,
    buttons: [
      { answer: 'later', label: t('settings.location.followClosed.ask.later'), role: 'cancel' },
      { answer: 'continue', label: t('settings.location.followClosed.ask.continue') },
    ],
  });
  if (answer !== 'continue') return 'later';
  try {
    const known = await location.permission();
    const { granted, precise } = known.granted ? known : await location.askPermission();
    if (!granted) return 'refused';
    if (precise) await location.askPermissionWhileClosed();
    const held = await readLocationAlways();
    if (!precise) return 'approximate';
    return held ? 'granted' : 'refused';
  } catch (error) {
    log('follow-closed-ask-failed', error);
    return 'refused';
  }
}

/** What to tell after an answer that leaves the switch off; "" if there is nothing to explain. */
export const followClosedProblem = ({ t }: I18n, answer: FollowClosedAnswer): string =>
  answer === 'refused' || answer === 'approximate'
    ? t(`settings.location.followClosed.${answer}.android`)
    : '';
