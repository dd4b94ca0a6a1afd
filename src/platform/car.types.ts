/** A folder in the car's list, or an entry to play. */
export type CarBrowseItem = {
  id: string;
  title: string;
  subtitle: string;
  group?: string;
  browsable: boolean;
  playable: boolean;
};

export type CarPlayerState = {
  /** Missing or "" while nothing is loaded. */
  id?: string;
  title: string;
  subtitle: string;
  artist: string;
  positionMs: number;
  durationMs: number;
  queue: number;
  playing: boolean;
};

export type CarControl = 'prevSurah' | 'prevAyah' | 'toggle' | 'nextAyah' | 'nextSurah' | 'stop';

/** The player in the car, from the app's own Android module. Records are passed as JSON. */
export type Car = {
  /** The last ayah played in the car. */
  resume(): unknown;
  /** The voice that the user chose in the car. */
  voice?(): string | null;
  /** Whether it has downloaded files since this was last cleared. */
  downloaded(): boolean;
  downloadedClear(): void;
  /** Shows what the phone plays, and the surahs before and after. "" clears it. */
  nowPlaying?(info: string): void;
  addListener(event: 'carPlace' | 'phoneCommand', notify: (news: unknown) => void): { remove(): void };
  addListener(
    event: 'phoneAudio',
    notify: (news: { kind: unknown; resume?: unknown }) => void,
  ): { remove(): void };

  browse(folder: string): Promise<string>;
  search(text: string): Promise<string>;
  state(): Promise<string>;
  play(item: string): Promise<void>;
  control(what: CarControl): Promise<void>;
  /** Plays a test adhan after so many seconds, if the car is still playing then. False if it can't. */
  testAdhan(seconds: number, title: string): boolean;
};
