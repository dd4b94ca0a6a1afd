import type { PackFiles } from '@/core/content/packs';
import type { QuranPack } from '@/core/content/terms';
import type { Settings } from '@/core/document/document';
import { log } from '@/core/document/log';
import { type PlayerListener, QuranPlayer } from './player';
import { playlistVoice } from './playlists';
import type { MediaPlayerPort, TimersPort } from './ports';
import type { SleepTimer } from './sleep';
import { speakersOf } from './speakers';
import type { Timings } from './timings';

export type VoicePorts = {
  settings: { read(): Settings };
  /** Opens a new one each time. */
  media(): MediaPlayerPort;
  timers: TimersPort;
  timings: { read(pack: string): Timings | null; open(pack: string): Promise<boolean> };
  files(pack: QuranPack): PackFiles;
  /** Called before a player is built. */
  prepareSound(): void;
};

/** The voice that recites: the one in the settings, or a playlist's own. Builds the players that speak in it. */
export class CurrentVoice {
  /** The playlist whose voice speaks, or null for the settings' voice. */
  playlist: string | null = null;
  private key: string;

  constructor(private readonly ports: VoicePorts) {
    this.key = this.speakers.key;
  }

  get speakers() {
    const settings = this.ports.settings.read();
    return speakersOf(settings.quran, this.playlist ? playlistVoice(settings, this.playlist) : null);
  }

  get pack() {
    return this.speakers.pack;
  }

  /** Selects the voice of a playlist, or with null the settings' voice. Returns whether another one speaks now. */
  select(playlist: string | null): boolean {
    this.playlist = playlist;
    const { key } = this.speakers;
    if (key === this.key) return false;
    log('quran-voice-changed', { from: this.key, to: key });
    this.key = key;
    return true;
  }

  has = (surah: number) => this.ports.files(this.pack).has(surah);

  /** Whether the timings are loaded. */
  get isPrepared() {
    return this.ports.timings.read(this.pack.id) !== null;
  }

  /** Loads the timings. False if that fails. */
  prepare = async () => this.isPrepared || this.ports.timings.open(this.pack.id);

  /** Null until the timings are loaded. `playerFiles` adds to the files on the phone what else can be played. */
  buildPlayer(
    sleep: SleepTimer,
    playerFiles: (files: PackFiles) => PackFiles,
    notify: PlayerListener,
  ): QuranPlayer | null {
    const { ports } = this;
    const { voice, pack, translation, reciter } = this.speakers;
    const timings = ports.timings.read(pack.id);
    if (!timings) return null;
    ports.prepareSound();
    const player = new QuranPlayer(
      { voice: ports.media(), translation: ports.media(), timers: ports.timers, sleep },
      {
        meta: pack,
        timings,
        files: playerFiles(ports.files(pack)),
        ...(pack !== reciter && { preludes: ports.files(reciter) }),
      },
      notify,
    );
    if (translation) void this.addTranslation(player, translation);
    log('quran-player', { pack: pack.id, voice });
    return player;
  }

  /** Adds the translation of each ayah once its timings are loaded. Leaves it out if they can't be. */
  private async addTranslation(player: QuranPlayer, pack: QuranPack) {
    const { timings, files } = this.ports;
    if (!timings.read(pack.id)) await timings.open(pack.id);
    const found = timings.read(pack.id);
    if (found) player.setTranslation({ timings: found, files: files(pack) });
  }
}
