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
import type { EditableDocument } from '@/core/document/stored-document';
import { DAY_MS } from '@/core/numbers';
import type { Car } from '@/src/platform/car.types';

type CarLinkPorts = {
  car: Pick<Car, 'resume' | 'voice' | 'downloaded' | 'downloadedClear'>;
  /** When the last place and the last voice that were taken from the car were chosen there. */
  lastPlaceAt: EditableDocument<number>;
  lastVoiceAt: EditableDocument<number>;
  /** When the phone came to its own place. */
  heardAt: EditableDocument<HeardStamp | null>;
  settings: { read(): Settings; update(change: (now: Settings) => Settings): boolean };
  now(): number;
  /** Called when the car has downloaded files to the phone. */
  onNewFiles(): void;
  /** Called when the car's library is out of date. */
  onChange(): void;
};

/** Keeps one place and one voice for the phone and the car: whatever came last counts. */
export class CarLink {
  private stamp: HeardStamp | null;
  private placeAt: number;
  private voiceAt: number;
  private voice: Settings['quran']['player']['voice'];
  /** Set while the settings take a change from the car, which doesn't need to hear of it. */
  private isTaking = false;

  constructor(private readonly ports: CarLinkPorts) {
    const { quran } = ports.settings.read();
    this.placeAt = ports.lastPlaceAt.read();
    this.voiceAt = ports.lastVoiceAt.read();
    this.voice = quran.player.voice;
    // Without a stamp in the record, it is unknown when the place was heard.
    this.stamp = stampHeard(quran.heard, ports.heardAt.read(), 0);
  }

  get heardStamp() {
    return this.stamp;
  }

  /** Takes over what happened in the car. Call this at the start and whenever the user comes back to the app. */
  takeFromCar = () => {
    const { car, onNewFiles, onChange } = this.ports;
    if (tryOrNull(() => car.downloaded())) {
      tryOrNull(() => car.downloadedClear());
      onNewFiles();
    }
    this.takeVoice();
    this.takePlace(tryOrNull(() => car.resume()));
    onChange();
  };

  /** Takes a place that the car reports while it plays. */
  takePlace = (value: unknown) => {
    const place = parseCarPlace(value);
    if (!place || this.past(place.at) <= this.past(this.placeAt)) return;
    this.placeAt = place.at;
    this.ports.lastPlaceAt.update(() => place.at);
    const { settings } = this.ports;
    const before = settings.read().quran.heard;
    const stamp = this.stamp && { ...this.stamp, at: this.past(this.stamp.at) };
    if (isStampOf(stamp, before) && stamp.at > place.at) return;
    if (this.update((now) => withCarPlace(now, place, stamp))) this.saveStamp(stampOf(place));
  };

  settingsMoved = () => {
    if (this.isTaking) return;
    const { quran } = this.ports.settings.read();
    if (quran.player.voice !== this.voice) {
      this.voice = quran.player.voice;
      this.takeVoice(true); // an older choice in the car no longer counts
    }
    this.saveStamp(stampHeard(quran.heard, this.stamp, this.ports.now()));
    this.ports.onChange();
  };

  /** Call this when the phone starts to recite: its place becomes the latest, even if it hasn't moved. */
  recitationStarted = () => {
    this.saveStamp(stampHeard(this.ports.settings.read().quran.heard, this.stamp, this.ports.now(), true));
    this.ports.onChange();
  };

  private takeVoice(drop = false) {
    const choice = parseCarVoice(tryOrNull(() => this.ports.car.voice?.()));
    if (!choice || this.past(choice.at) <= this.past(this.voiceAt)) return;
    this.voiceAt = choice.at;
    this.ports.lastVoiceAt.update(() => choice.at);
    if (!drop && this.update((now) => withVoice(now, choice.voice))) this.voice = choice.voice;
  }

  /** Returns 0 for a time that was noted while the phone's clock was far ahead. */
  private past(at: number) {
    return at <= this.ports.now() + DAY_MS ? at : 0;
  }

  private update(change: (now: Settings) => Settings): boolean {
    this.isTaking = true;
    try {
      return this.ports.settings.update(change);
    } finally {
      this.isTaking = false;
    }
  }

  private saveStamp(stamp: HeardStamp | null) {
    if (stamp === this.stamp) return;
    this.stamp = stamp;
    this.ports.heardAt.update(() => stamp);
  }
}

const stampOf = ({ surah, ayah, at }: CarPlace): HeardStamp => ({ surah, ayah, at });

function tryOrNull<Value>(call: () => Value): Value | null {
  try {
    return call();
  } catch {
    return null;
  }
}
