import { Subscribers } from '@/core/subscribers';
import type { TextKey } from '@/core/text/en';
import type { DownloadRowView } from './download-rows';

export type DownloadControls = {
  /** Also true after it has lost its connection: it may notice that before the gate hears that the Wi-Fi is gone. */
  running(): boolean;
  start(): void;
  stop(): void;
};

type NetworkState = { wifi: boolean; connected: boolean | null };

type WifiGatePorts = {
  network: { now(): Promise<NetworkState>; watch(notify: (state: NetworkState) => void): () => void };
  /** Whether the user wants to download on Wi-Fi only. */
  wifiOnly(): boolean;
  /** Asks whether to download that many bytes without Wi-Fi. Null if the user closes the question. */
  ask(bytes: number): Promise<'wait' | 'go' | null>;
  say(key: TextKey): void;
  log(event: string, detail: object): void;
};

type Watched = {
  controls: DownloadControls;
  waiting: boolean;
  /** May continue without Wi-Fi. */
  mobile: boolean;
};

export function downloadGate(wifiOnly: boolean, { wifi, connected }: NetworkState): 'go' | 'ask' | 'offline' {
  if (wifi) return 'go';
  if (connected === false) return 'offline';
  return wifiOnly ? 'ask' : 'go';
}

/**
 * Starts all large downloads. If the user wants Wi-Fi only, it asks before a download without Wi-Fi, and pauses running
 * ones while there is none. Downloads have ids such as "pack:rovask".
 */
export class WifiGate {
  private readonly watched = new Map<string, Watched>();
  private readonly subscribers = new Subscribers();
  private listening = false;
  /** Downloads that the user is being asked about. */
  private readonly asked = new Set<string>();

  constructor(private readonly ports: WifiGatePorts) {}

  /** Handles a tap on the row of a download. */
  onTap(act: DownloadRowView['action'], id: string, bytes: number, controls: DownloadControls) {
    if (act === 'stop') {
      this.forget(id);
      controls.stop();
    } else if (act === 'now') this.startWatched(id, controls, true);
    else if (act !== 'none') void this.gatedStart(id, bytes, controls);
  }

  async gatedStart(id: string, bytes: number, controls: DownloadControls) {
    if (this.asked.has(id)) return;
    this.asked.add(id);
    await this.decide(id, bytes, controls).finally(() => this.asked.delete(id));
  }

  private async decide(id: string, bytes: number, controls: DownloadControls) {
    const { network, ask, say } = this.ports;
    const state = await network.now();
    const wifiOnly = this.ports.wifiOnly();
    const way = downloadGate(wifiOnly, state);
    if (way === 'go') return this.startWatched(id, controls, !state.wifi);
    if (way === 'offline') {
      if (wifiOnly) this.watch(id, { controls, waiting: true, mobile: false });
      return say(wifiOnly ? 'downloads.offline.wait' : 'downloads.offline');
    }
    const answer = await ask(bytes);
    if (answer === 'go') this.startWatched(id, controls, true);
    if (answer === 'wait') this.watch(id, { controls, waiting: true, mobile: false });
  }

  /** Starts without asking. With `mobile` it continues without Wi-Fi. */
  startWatched(id: string, controls: DownloadControls, mobile: boolean) {
    this.watch(id, { controls, waiting: false, mobile });
    controls.start();
  }

  /** Resumes a download of an earlier run as soon as that is possible without asking. */
  async resumeWhenAllowed(id: string, controls: DownloadControls) {
    this.watch(id, { controls, waiting: true, mobile: false });
    await this.recheck();
  }

  /** Call this before stopping or removing a download, or it resumes when the Wi-Fi is back. */
  forget(id: string) {
    if (this.watched.delete(id)) this.subscribers.notify();
  }

  isWaiting = (id: string) => this.watched.get(id)?.waiting === true;

  /** Pauses and resumes downloads after the user has changed the Wi-Fi setting. */
  async recheck() {
    this.moved(await this.ports.network.now());
  }

  /** Notifies when a download begins or ends to wait for Wi-Fi. */
  subscribe = this.subscribers.add;

  private watch(id: string, download: Watched) {
    this.watched.set(id, download);
    this.listen();
    this.subscribers.notify();
  }

  private listen() {
    if (this.listening) return;
    this.listening = true;
    try {
      this.ports.network.watch((state) => this.moved(state));
    } catch (error) {
      this.ports.log('downloads-wifi-listen-failed', { error: String(error) });
    }
  }

  private moved({ wifi, connected }: NetworkState) {
    const pause = this.ports.wifiOnly() && !wifi;
    for (const [id, download] of this.watched) {
      if (pause && !download.mobile && download.controls.running()) {
        download.waiting = true;
        download.controls.stop();
        this.ports.log('downloads-wifi-pause', { id });
      } else if (!pause && download.waiting && connected !== false) {
        download.waiting = false;
        download.controls.start();
        this.ports.log('downloads-wifi-resume', { id });
      }
    }
    this.subscribers.notify();
  }
}
