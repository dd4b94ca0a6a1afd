import type { Settings } from '@/core/document/document';
import type { StoredDocument } from '@/core/document/stored-document';
import { activeReadingId, withReadingMoved } from '@/core/document/updaters';
import type { TimersPort } from '@/core/player/ports';
import type { AyahRef } from '@/core/quran/units';
import { sameAyah } from './params';

const PLACE_WRITE_MS = 1000;
const REMEMBERED = 4;

type Ports = {
  settings: Pick<StoredDocument<Settings>, 'read' | 'update'>;
  timers: TimersPort;
  now: () => number;
};

/** Stores the reading place at most once a second: the first change at once, later ones together. */
export class PlaceWriter {
  private pending: AyahRef | null = null;
  private writtenAt = Number.NEGATIVE_INFINITY;
  private timer: number | null = null;
  private written: readonly AyahRef[] = [];
  /** Whose place it is. Another reading may be active by the time that it is written. */
  private reading: string;

  constructor(private readonly ports: Ports) {
    this.reading = activeReadingId(ports.settings.read());
  }

  /** Goes on with the reading that is active now. `finish` still saves for the one before. */
  followReading(finish: () => void) {
    const active = activeReadingId(this.ports.settings.read());
    if (active === this.reading) return;
    finish();
    this.flush();
    this.reading = active;
  }

  save(place: AyahRef) {
    this.pending = place;
    const wait = PLACE_WRITE_MS - (this.ports.now() - this.writtenAt);
    if (wait <= 0) this.flush();
    else this.timer ??= this.ports.timers.set(() => this.flush(), Math.min(wait, PLACE_WRITE_MS));
  }

  flush() {
    if (this.timer !== null) this.ports.timers.clear(this.timer);
    this.timer = null;
    const place = this.pending;
    if (!place) return;
    this.pending = null;
    const now = this.ports.now();
    this.writtenAt = now;
    this.written = [place, ...this.written].slice(0, REMEMBERED);
    this.ports.settings.update((settings) => withReadingMoved(settings, this.reading, place, new Date(now)));
  }

  /** Whether this writer stored the place a moment ago. */
  isOwnWrite = (place: AyahRef) => this.written.some((each) => sameAyah(each, place));
}
