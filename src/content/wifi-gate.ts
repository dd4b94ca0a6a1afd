import { useEffect, useState, useSyncExternalStore } from 'react';
import { WifiGate } from '@/core/content/wifi-gate';
import { log } from '@/core/document/log';
import { ask } from '@/src/platform/dialog';
import { sqliteStore } from '@/src/platform/key-value';
import { network } from '@/src/platform/network';
import { persisted } from '@/src/state/persisted';
import { phoneTexts, t } from '@/src/state/texts';
import { toast } from '@/src/state/toast';

const WIFI_ONLY_KEY = 'velmo.downloads.wifiOnly';

const wifiOnly = persisted<boolean>({
  load: () => stored() !== '0',
  blank: () => true,
  save: (on) => {
    try {
      sqliteStore.set(WIFI_ONLY_KEY, on ? '1' : '0');
      return true;
    } catch (error) {
      log('downloads-wifi-save-failed', error);
      return false;
    }
  },
});

/** The one gate of the app: `gate.gatedStart('pack:rovask', bytes, controls)`. */
export const gate = new WifiGate({
  network,
  wifiOnly: wifiOnly.read,
  ask: (size) => {
    return ask({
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

export const useWaiting = (id: string) => useSyncExternalStore(gate.subscribe, () => gate.isWaiting(id));

/** The user's choice, and how to change it. */
export function useWifiOnly(): [boolean, (on: boolean) => void] {
  const set = (on: boolean) => {
    if (!wifiOnly.update(() => on)) toast(t('person.saveFailed'));
    else if (!on) void gate.recheck(); // what waited for Wi-Fi can go on
  };
  return [wifiOnly.use(), set];
}

/** Null while nobody can tell. */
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

function stored() {
  try {
    return sqliteStore.get(WIFI_ONLY_KEY);
  } catch {
    return null;
  }
}
