import { useEffect, useState, useSyncExternalStore } from 'react';
import { WifiGate } from '@/core/content/wifi-gate';
import { log } from '@/core/document/log';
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
