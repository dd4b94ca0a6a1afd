import { broadcastOf, type TvPairing } from '@/core/tv/pairing';
import { wakeOnLan } from '@/src/platform/wake-on-lan';

// Calls the TV itself rather than Velmo on it: to ask whether Velmo is in front, to open it, and to turn the TV on.

const APP = 'VelmoTv.velmo';
const STATUS_TIMEOUT_MS = 4000;
const LAUNCH_TIMEOUT_MS = 10_000;

async function callApp({ ip }: TvPairing, method: 'GET' | 'POST', ms: number): Promise<Response | null> {
  if (!ip) return null;
  const controller = new AbortController();
  const timer = setTimeout(() => controller.abort(), ms);
  const address = `http://${ip}:8001/api/v2/applications/${APP}`;
  const answer = await fetch(address, { method, signal: controller.signal }).catch(() => null);
  clearTimeout(timer);
  return answer;
}

/** Null if the TV doesn't answer. */
export async function velmoInFront(pairing: TvPairing): Promise<boolean | null> {
  const answer = await callApp(pairing, 'GET', STATUS_TIMEOUT_MS);
  const status = answer?.ok ? await answer.json().catch(() => null) : null;
  return status ? status.visible === true : null;
}

export async function launchVelmo(pairing: TvPairing): Promise<boolean> {
  if (!pairing.ip) return false;
  await callApp(pairing, 'POST', LAUNCH_TIMEOUT_MS);
  return (await velmoInFront(pairing)) === true;
}

export const canWake = wakeOnLan !== null;

/** Asks a sleeping TV to turn on. False if that couldn't be sent; true doesn't mean that the TV got it. */
export async function wakeTv({ mac, ip }: TvPairing): Promise<boolean> {
  if (!wakeOnLan || !mac) return false;
  return wakeOnLan.wake(mac, broadcastOf(ip)).catch(() => false);
}
