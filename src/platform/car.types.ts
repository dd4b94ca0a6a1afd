/** A folder of the car's list, or something in it to play. */
export type CarBrowseItem = {
  id: string;
  title: string;
  subtitle: string;
  group?: string;
  browsable: boolean;
  playable: boolean;
};

export type CarPlayerState = {
  /** Missing or empty while nothing is loaded. */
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

/** The player that the car shows, of the app's own Android module. Records come and go as JSON. */
export type Car = {
  /** The last place heard in the car. */
  resume(): unknown;
  /** The voice that was chosen there. */
  voice?(): string | null;
  /** Whether it has brought files to the phone since this was last cleared. */
  downloaded(): boolean;
  downloadedClear(): void;
  /** Shows what the phone itself plays, with the surahs before and after; "" clears it. */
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
  /** Whether an adhan will sound after so many seconds, if the car still plays. */
  testAdhan(seconds: number, title: string): boolean;
};
