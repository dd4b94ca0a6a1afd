import {
  type CarPlace,
  type HeardStamp,
  isStampOf,
  parseCarPlace,
  parseCarVoice,
  stampHeard,
  withCarPlace,
  withVoice,
} from '@/core/car/place';
import type { Settings } from '@/core/document/document';
import type { Kept } from '@/core/document/keeper';
import type { Car } from '@/src/platform/car.types';

type CarLinkPorts = {
  car: Pick<Car, 'resume' | 'voice' | 'downloaded' | 'downloadedClear'>;
  /** The newest place and choice of the car that were considered. */
  placeTaken: Kept<number>;
  voiceTaken: Kept<number>;
  /** When the phone came to its own place. */
  heardAt: Kept<HeardStamp | null>;
  settings: { read(): Settings; update(change: (now: Settings) => Settings): boolean };
  now(): number;
  /** The car has brought files to the phone. */
  filesCame(): void;
  /** What the car is told is no longer true. */
  changed(): void;
};

/** Keeps one place and one voice for the phone and the car: whatever came last counts. */
export class CarLink {
  private stamp: HeardStamp | null;
  private placeAt: number;
  private voiceAt: number;
  private voice: Settings['quran']['player']['voice'];
  /** A change that comes from the car is no news to it. */
  private taking = false;

  constructor(private readonly ports: CarLinkPorts) {
    const { quran } = ports.settings.read();
    this.placeAt = ports.placeTaken.read();
    this.voiceAt = ports.voiceTaken.read();
    this.voice = quran.player.voice;
    // Nobody knows when a place was heard that this record doesn't have.
    this.stamp = stampHeard(quran.heard, ports.heardAt.read(), 0);
  }

  get heardStamp() {
    return this.stamp;
  }

  /** At the start, and whenever the user comes back to the app: takes what happened in the car. */
  look = () => {
    const { car, filesCame, changed } = this.ports;
    if (tried(() => car.downloaded())) {
      tried(() => car.downloadedClear());
      filesCame();
    }
    this.takeVoice();
    this.takePlace(tried(() => car.resume()));
    changed();
  };

  /** A place, as the car tells it while it plays. */
  takePlace = (told: unknown) => {
    const place = parseCarPlace(told);
    if (!place || place.at <= this.placeAt) return;
    this.placeAt = place.at;
    this.ports.placeTaken.update(() => place.at);
    const { settings } = this.ports;
    const before = settings.read().quran.heard;
    if (isStampOf(this.stamp, before) && this.stamp.at > place.at) return;
    if (this.update((now) => withCarPlace(now, place, this.stamp))) this.keep(stampOf(place));
  };

  settingsMoved = () => {
    if (this.taking) return;
    const { quran } = this.ports.settings.read();
    if (quran.player.voice !== this.voice) {
      this.voice = quran.player.voice;
      this.takeVoice(true); // what was chosen in the car before is over
    }
    this.keep(stampHeard(quran.heard, this.stamp, this.ports.now()));
    this.ports.changed();
  };

  /** The phone has begun to recite: its place is news again, also where it didn't move. */
  recites = () => {
    this.keep(stampHeard(this.ports.settings.read().quran.heard, this.stamp, this.ports.now(), true));
    this.ports.changed();
  };

  private takeVoice(drop = false) {
    const choice = parseCarVoice(tried(() => this.ports.car.voice?.()));
    if (!choice || choice.at <= this.voiceAt) return;
    this.voiceAt = choice.at;
    this.ports.voiceTaken.update(() => choice.at);
    if (!drop && this.update((now) => withVoice(now, choice.voice))) this.voice = choice.voice;
  }

  private update(change: (now: Settings) => Settings): boolean {
    this.taking = true;
    try {
      return this.ports.settings.update(change);
    } finally {
      this.taking = false;
    }
  }

  private keep(stamp: HeardStamp | null) {
    if (stamp === this.stamp) return;
    this.stamp = stamp;
    this.ports.heardAt.update(() => stamp);
  }
}

const stampOf = ({ surah, ayah, at }: CarPlace): HeardStamp => ({ surah, ayah, at });

function tried<Value>(call: () => Value): Value | null {
  try {
    return call();
  } catch {
    return null;
  }
}
