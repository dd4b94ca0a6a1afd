import type { PackDownloads } from '@/core/content/pack-downloads';
import type { PackFiles } from '@/core/content/packs';
import type { QuranPack } from '@/core/content/terms';
import type { Settings } from '@/core/document/document';
import { log } from '@/core/document/log';
import { at, part } from '@/core/document/parts';
import type { VoiceMode } from '@/core/document/terms';
import { QuranFlow, type QuranFlowPorts } from '@/core/player/flow';
import type { OpeningMode } from '@/core/player/openings';
import { QuranPlayer } from '@/core/player/player';
import { findPlaylist, playlistPartAt, playlistVoice } from '@/core/player/playlists';
import type { MediaPlayerPort, TimersPort } from '@/core/player/ports';
import { speakersOf } from '@/core/player/speakers';
import {
  IDLE_PLAYER_STATE,
  isActive,
  type NextWait,
  type PendingPlay,
  type Play,
  type PlayerOptions,
  type PlayerState,
  type Queue,
  type RepeatSetting,
  type SleepChoice,
} from '@/core/player/state';
import type { Timings } from '@/core/player/timings';
import type { Portion } from '@/core/quran/units';

/** The recitation as every screen sees it. */
export type Recited = {
  player: PlayerState;
  /** A play that waits for its file. */
  waiting: PendingPlay | null;
  /** The next surah, where it has to be waited for. */
  nextWait: NextWait | null;
  repeat: RepeatSetting;
  /** What is heard: the reciter, the translation, or each ayah in both. */
  voice: VoiceMode;
  /** The pack that speaks. */
  pack: string;
};

type RecitationPorts = {
  settings: { read(): Settings; update(change: (now: Settings) => Settings): boolean };
  /** A new one each time. */
  media(): MediaPlayerPort;
  timers: TimersPort;
  timings: { read(pack: string): Timings | null; open(pack: string): Promise<boolean> };
  files(pack: QuranPack): PackFiles;
  downloads: PackDownloads;
  network: Pick<QuranFlowPorts, 'server' | 'sizeAt' | 'offline'>;
  now(): number;
  /** Called once, before the first sound. */
  prepareSound(): void;
  notify(recited: Recited): void;
};

const OFF = { what: 'off', range: null } as const;

/** Hears the Quran as the settings say: builds the player for the chosen voice, and drops it when another is chosen. */
export class Recitation {
  private recited: Recited;
  private built: { key: string; player: QuranPlayer } | null = null;
  private readonly flow: QuranFlow;
  /** The voice of a playlist, while it is another one than the settings'. */
  private voiceOfList: VoiceMode | null = null;
  /** What the last player was to do, for the next one. */
  private sleep: PlayerState['sleep'] = null;
  /** The stored repeat when last seen: another choice there wins over the one held here. */
  private storedRepeat: string;
  private seenNotice: PlayerState['notice'] = null;
  /** A play beside the listener's own place, such as the ayah of the day. */
  private apart = false;

  constructor(private readonly ports: RecitationPorts) {
    const { repeat, repeatCount } = this.settings.player;
    this.storedRepeat = `${repeat}:${repeatCount}`;
    this.recited = {
      player: IDLE_PLAYER_STATE,
      waiting: null,
      nextWait: null,
      repeat: { what: repeat, count: repeatCount, range: null, gapMs: 0 },
      voice: this.settings.player.voice,
      pack: this.pack.id,
    };
    this.flow = new QuranFlow({
      ...ports.network,
      pack: () => this.pack,
      prepare: () => this.prepare(),
      isPrepared: () => this.isPrepared,
      has: (surah) => ports.files(this.pack).has(surah),
      downloads: ports.downloads,
      now: ports.now,
      open: (play, mode) => this.open(play, mode),
      silence: () => this.built?.player.stop(),
      player: () => this.recited.player,
      here: () => this.built?.player.here ?? { surah: 1, ayah: 1 },
      notify: ({ pending, next }) => this.notify({ waiting: pending, nextWait: next }),
    });
  }

  get state() {
    return this.recited;
  }

  /** Plays out of the network, and isn't on the phone yet. */
  isStreaming = (surah: number) => this.flow.isStreaming(surah);
  hasAudio = (surah: number) => this.ports.files(this.pack).has(surah);
  /** Who would say the translation of a surah, where that is wanted but not on the phone. */
  translationMissing = (surah: number): string | null => {
    const { second } = this.speakers;
    return second && !this.ports.files(second).has(surah) ? second.voice : null;
  };

  // Playing

  /** `apart` leaves the listener's own place alone. */
  play(surah: number, ayah = 1, { stopAfter = 0, apart = false } = {}) {
    this.speak(null);
    this.start({ surah, ayah, stopAfter }, apart);
  }

  private start(play: Play, apart = false) {
    this.apart = apart;
    void this.flow.play(play);
  }

  private open({ surah, ayah, stopAfter, queue }: Play, mode: OpeningMode) {
    const player = this.player();
    this.configure(); // a range may have been chosen for the surah that comes
    if (queue) player?.openQueue(queue, ayah, mode);
    else player?.open(surah, ayah, mode, stopAfter);
  }

  /** Parts that aren't on the phone are brought in time, the first one before anything is heard. */
  playQueue(
    items: readonly Portion[],
    { index = 0, label = '', id = null, startAyah = 0 }: Partial<Queue> & { startAyah?: number } = {},
  ) {
    const settings = this.ports.settings.read();
    const part = items[Math.max(index, 0)];
    if (!part) return;
    this.speak(findPlaylist(id, settings.quran.playlists) && id ? playlistVoice(settings, id) : null);
    this.start({ surah: part.surah, ayah: startAyah || part.from, queue: { items, index, label, id } });
  }

  /** False when there is no such list, or nothing in it. */
  playPlaylist(id: string, index = 0, startAyah = 0): boolean {
    const list = findPlaylist(id, this.settings.playlists);
    if (!list?.items.length) return false;
    this.playQueue(list.items, { index, label: list.name, id, startAyah });
    return true;
  }

  /** Goes on where listening stopped. */
  resumeHeard() {
    const { heard, playlists } = this.settings;
    if (!heard) return;
    const list = findPlaylist(heard.playlist, playlists);
    const index = list ? playlistPartAt(list.items, heard.surah, heard.ayah) : -1;
    if (list && index >= 0) this.playPlaylist(list.id, index, heard.ayah);
    else this.play(heard.surah, heard.ayah);
  }

  /** Brings surahs of the speaking voice to the phone. */
  fetchSurahs = (surahs: readonly number[]) => this.ports.downloads.add(this.pack, surahs);

  /** The surah that plays now, or 0 when there is none that far away. */
  stepSurah(offset: number): number {
    const target = this.recited.player.surah + offset;
    if (!isActive(this.recited.player) || target < 1 || target > 114) return 0;
    this.start({ surah: target, ayah: 1 });
    return target;
  }

  toggle = () => {
    this.flow.cancel();
    this.built?.player.toggle();
  };
  pause = () => {
    this.flow.cancel();
    this.built?.player.pause();
  };
  seekAyah = (ayah: number) => this.built?.player.seekAyah(ayah);
  stepAyah = (offset: number) => {
    if (isActive(this.recited.player)) this.built?.player.stepAyah(offset);
    else this.flow.stepPending(offset);
  };
  /** From 0 to 1. */
  seek = (fraction: number) => this.built?.player.seekFraction(fraction);
  seekMs = (ms: number) => this.built?.player.seekMs(ms);
  skipGap = () => this.built?.player.skipGap();
  /** Tries again what could not be had. */
  retryNext = () => this.flow.retry();
  networkBack = () => this.flow.networkBack();

  stop = () => {
    this.flow.reset();
    this.built?.player.stop();
    this.sleep = null;
    this.speak(null);
  };

  // Choices

  setRepeat(change: Partial<RepeatSetting>) {
    this.notify({ repeat: { ...this.recited.repeat, ...change } });
    this.configure();
  }

  /** `page` is where the reader is, for when nothing plays. */
  async setSleep(choice: SleepChoice | null, page = 0) {
    if (await this.prepare()) this.player()?.setSleep(choice, this.ports.now(), page);
  }

  setRate = (rate: Settings['quran']['player']['rate']) =>
    this.ports.settings.update((now) => at(at(part('quran'), 'player'), 'rate').set(now, rate));

  // What changes around it

  /** To be called when the settings or the voices to choose from have changed. */
  settingsMoved = () => {
    const { player, followWords } = this.settings;
    const stored = `${player.repeat}:${player.repeatCount}`;
    if (stored !== this.storedRepeat) {
      this.storedRepeat = stored;
      const { range, gapMs } = this.recited.repeat;
      const ranged = player.repeat === 'range' ? range : null;
      this.notify({ repeat: { what: player.repeat, count: player.repeatCount, range: ranged, gapMs } });
    }
    this.speak(this.voiceOfList);
    this.configure();
    this.built?.player.followWords(followWords && this.pack.kind === 'recitation');
  };

  /** To be called when a download has got on, or has stopped. */
  downloadMoved = () => this.flow.downloadMoved();

  private playerMoved(player: PlayerState) {
    const before = this.recited.player;
    this.notify({ player });
    if (player.status === 'idle') this.apart = false;
    const { sleep } = before;
    // Whoever sleeps by now is not to be woken by what comes late.
    if (sleep?.kind === 'time' && !player.sleep && sleep.endsAt <= this.ports.now()) this.flow.cancel();
    const { repeat } = this.recited;
    // Another surah may sound on while the one with the range is on its way.
    const left = before.surah === repeat.range?.surah && isActive(player) && player.surah !== before.surah;
    const finished = player.notice?.kind === 'repeat-finished' && player.notice !== this.seenNotice;
    this.seenNotice = player.notice;
    if (finished || (left && repeat.what === 'range')) this.notify({ repeat: { ...repeat, ...OFF } });
    if (player.surah !== before.surah || player.ayah !== before.ayah || player.status !== before.status)
      this.keepPlace(player);
    if (this.built) this.flow.playerMoved(player, this.settings.player.continueNext);
  }

  private keepPlace({ status, prelude, surah, ayah, queue }: PlayerState) {
    if (this.apart || status !== 'playing' || prelude || surah < 1 || ayah < 1) return;
    const playlist = queue?.id ?? null;
    this.ports.settings.update((now) => {
      const { heard } = now.quran;
      const same = heard?.surah === surah && heard.ayah === ayah && heard.playlist === playlist;
      return same ? now : { ...now, quran: { ...now.quran, heard: { surah, ayah, playlist } } };
    });
  }

  // The voice

  private get settings() {
    return this.ports.settings.read().quran;
  }

  private get speakers() {
    return speakersOf(this.settings, this.voiceOfList);
  }

  private get pack() {
    return this.speakers.pack;
  }

  /** Lets another voice speak: the one that spoke so far falls silent. Null for the settings' own. */
  private speak(voice: VoiceMode | null) {
    this.voiceOfList = voice === this.settings.player.voice ? null : voice;
    const { key, pack, voice: mode } = this.speakers;
    const { built } = this;
    if (built && built.key !== key) {
      log('quran-voice-changed', { from: built.key, to: key });
      this.sleep = built.player.state.sleep;
      this.built = null;
      this.flow.reset();
      built.player.release();
    }
    if (this.recited.pack !== pack.id || this.recited.voice !== mode)
      this.notify({ pack: pack.id, voice: mode });
  }

  private get isPrepared() {
    return this.ports.timings.read(this.pack.id) !== null;
  }

  private async prepare(): Promise<boolean> {
    const { timings } = this.ports;
    const { pack, second } = this.speakers;
    // Without its timings a translation is left out.
    if (second && !timings.read(second.id)) await timings.open(second.id);
    return timings.read(pack.id) !== null || timings.open(pack.id);
  }

  private player(): QuranPlayer | null {
    if (this.built) return this.built.player;
    const { ports } = this;
    const { key, voice, pack, second, reciter } = this.speakers;
    const timings = ports.timings.read(pack.id);
    if (!timings) return null;
    ports.prepareSound();
    const player = new QuranPlayer(
      { voice: ports.media(), second: ports.media(), timers: ports.timers },
      {
        meta: pack,
        timings,
        files: this.flow.playerFiles(ports.files(pack)),
        ...(pack !== reciter && { preludes: ports.files(reciter) }),
      },
      (state) => (this.built?.player ?? player) === player && this.playerMoved(state),
    );
    this.built = { key, player };
    const translated = second && ports.timings.read(second.id);
    if (second && translated) player.setTranslation({ timings: translated, files: ports.files(second) });
    player.followWords(this.settings.followWords && pack.kind === 'recitation');
    this.configure();
    const { sleep } = this;
    const slept = sleep?.kind === 'time' && sleep.endsAt <= ports.now();
    if (sleep && !slept) player.keepSleep(sleep, ports.now());
    this.sleep = null;
    log('quran-player', { pack: pack.id, voice });
    return player;
  }

  private configure() {
    const { what, count, range, gapMs } = this.recited.repeat;
    const { rate, continueNext, pauseAfterMs, pauseAtSajdah } = this.settings.player;
    const options: PlayerOptions = {
      repeat: what,
      repeatCount: count,
      range,
      passageGapMs: gapMs,
      rate,
      continueNext,
      pauseAfterMs,
      pauseAtSajdah,
    };
    this.built?.player.configure(options);
  }

  private notify(change: Partial<Recited>) {
    this.recited = { ...this.recited, ...change };
    this.ports.notify(this.recited);
  }
}
