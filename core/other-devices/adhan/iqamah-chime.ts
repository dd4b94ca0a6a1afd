import type { FiredLedger } from '@/core/adhan/ledger';
import type { Settings } from '@/core/document/document';
import type { KeyValueStore } from '@/core/document/split-store';
import { type IqamahEvent, iqamahEvents } from '@/core/masjid/iqamah';
import { MINUTE_MS } from '@/core/numbers';
import { placeDateAt } from '@/core/prayer/civil-date';
import { GRACE_MS } from './adhan-scheduler';
import { ledgerIn } from './ledger-in';

/** A chime this soon after the adhan began waits until the adhan is over. */
const ADHAN_HOLD_MS = 5 * MINUTE_MS;

function adhanOf({ prayer, start }: IqamahEvent, { adhan }: Settings): number {
  const delay = adhan.enabled[prayer] ? Math.max(0, adhan.delayMinutes[prayer]) : 0;
  return Number(start) + delay * MINUTE_MS;
}

/** Some minutes before the iqamah, but not before the adhan. Before a khutbah the adhan doesn't matter. */
export function chimeTime(event: IqamahEvent, settings: Settings): Date {
  const wanted = Number(event.at) - settings.masjid.chimeMinutes * MINUTE_MS;
  const adhan = adhanOf(event, settings);
  return new Date(event.jumuah || wanted > adhan ? wanted : adhan + MINUTE_MS);
}

export const onAdhan = (event: IqamahEvent, settings: Settings, chime: Date): boolean =>
  !event.jumuah && Number(chime) < adhanOf(event, settings) + ADHAN_HOLD_MS;

/** Finds the iqamah for which a soft chime is due, once for each. */
export class IqamahChime {
  private readonly ledger: FiredLedger;

  constructor(store: KeyValueStore) {
    this.ledger = ledgerIn(store, 'velmo.chimed');
  }

  due(now: Date, settings: Settings): IqamahEvent | null {
    const lead = settings.masjid.chimeMinutes * MINUTE_MS;
    const isDue = (event: IqamahEvent) => {
      const chime = chimeTime(event, settings);
      if (now < chime || !(event.jumuah || chime < event.at)) return false;
      return Number(now) <= Number(chime) + GRACE_MS || (onAdhan(event, settings, chime) && now < event.at);
    };
    return this.open(now, settings, Math.min(0, lead - GRACE_MS), lead).find(isDue) ?? null;
  }

  /** Drops a chime that had no time between the adhan and the iqamah. */
  dropped(now: Date, settings: Settings): IqamahEvent | null {
    const missed = this.open(now, settings, -ADHAN_HOLD_MS, 0).find((event) => {
      const chime = chimeTime(event, settings);
      return !event.jumuah && (chime >= event.at || onAdhan(event, settings, chime));
    });
    if (missed) this.played(missed, now, settings.location.zone ?? '');
    return missed ?? null;
  }

  played(event: IqamahEvent, now: Date, zone: string) {
    this.ledger.add(event.key, placeDateAt(now, zone));
  }

  private open(now: Date, settings: Settings, from: number, to: number): IqamahEvent[] {
    if (!settings.setupComplete || settings.masjid.chimeMinutes <= 0) return [];
    const after = (ms: number) => new Date(Number(now) + ms);
    return iqamahEvents(after(from), after(to), settings).filter(({ key }) => !this.ledger.has(key));
  }
}
