import { useEffect, useState, useSyncExternalStore } from 'react';
import { WifiGate } from '@/core/content/wifi-gate';
import { log } from '@/core/document/log';
import { useOnAppReturn } from '@/src/platform/app-state';
import { showDialog } from '@/src/platform/dialog';
import { network } from '@/src/platform/network';
import { stored } from '@/src/state/stored';
import { phoneTexts, t } from '@/src/state/texts';
import { toast } from '@/src/state/toast';

const wifiOnly = stored('velmo.downloads.wifiOnly');

/** Start every large download with it: `gate.gatedStart('pack:rovask', bytes, controls)`. */
export const wifiGate = new WifiGate({
  network,
  wifiOnly: () => wifiOnly.read() === 1,
  ask: (size) => {
    return showDialog({
      title: t('downloads.ask', { size: phoneTexts().bytes(size) }),
      buttons: [
        { answer: 'wait', label: t('downloads.ask.wait'), role: 'cancel' },
        { answer: 'go', label: t('downloads.ask.go') },
      ],
    });
  },
  say: (key) => toast(t(key)),
  log,
});

export const useIsWaitingForWifi = (id: string) =>
  useSyncExternalStore(wifiGate.subscribe, () => wifiGate.isWaiting(id));

/** Whether the user wants to download on Wi-Fi only, and a setter. */
export function useWifiOnly(): [boolean, (on: boolean) => void] {
  const set = (on: boolean) => {
    if (!wifiOnly.update(() => (on ? 1 : 0))) toast(t('person.saveFailed'));
    else if (!on) void wifiGate.recheck(); // resumes downloads that wait for Wi-Fi
  };
  return [wifiOnly.use() === 1, set];
}

/** A download that hung while the phone was away fails only after the return: the timer of its 20 seconds rested. */
const RESUME_AFTER_MS = [0, 2000, 25_000];

/**
 * Calls `resume` some times after the user has come back: a phone that is put away takes the connection from its apps
 * after some minutes.
 */
export function useDownloadResumer(resume: () => void) {
  const run = async () => {
    await wifiGate.recheck(); // stops what may not go on without Wi-Fi
    resume();
  };
  useOnAppReturn(() => {
    for (const ms of RESUME_AFTER_MS) setTimeout(run, ms);
  });
}

/** Null while unknown. */
export function useConnected(): boolean | null {
  const [connected, setConnected] = useState<boolean | null>(null);
  useEffect(() => {
    let live = true;
    network.now().then((state) => live && setConnected(state.connected));
    const leave = network.watch((state) => setConnected(state.connected));
    return () => {
      live = false;
      leave();
    };
  }, []);
  return connected;
}
