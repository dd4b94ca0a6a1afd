import type { PackDownloads } from '@/core/content/pack-downloads';
import type { PackFiles } from '@/core/content/packs';
import type { QuranPack } from '@/core/content/terms';
import type { Settings } from '@/core/document/document';
import { log } from '@/core/document/log';
import { at, part } from '@/core/document/parts';
import type { VoiceMode } from '@/core/document/terms';
import { QuranFlow, type QuranFlowPorts } from '@/core/player/flow';
import { wantsSound } from '@/core/player/focus-keeper';
import { QuranPlayer } from '@/core/player/player';
import { findPlaylist, playlistPartAt, playlistVoice } from '@/core/player/playlists';
import type { MediaPlayerPort, TimersPort } from '@/core/player/ports';
import { type SleepChoice, SleepTimer } from '@/core/player/sleep';
import { speakersOf } from '@/core/player/speakers';
import {
  IDLE_PLAYER_STATE,
  isActive,
  type NextWait,
  type PendingPlay,
  type PlayerOptions,
  type PlayerState,
  type PlayRequest,
  type Queue,
  type RepeatSetting,
} from '@/core/player/state';
import type { Timings } from '@/core/player/timings';
import { SURAHS } from '@/core/quran/surahs';
import type { Portion } from '@/core/quran/units';

/** The recitation as every screen sees it. */
export type RecitationState = {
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
  notify(recited: RecitationState): void;
};

const OFF = { what: 'off', range: null } as const;

/** Hears the Quran as the settings say: builds the player for the chosen voice, and drops it when another is chosen. */
export class Recitation {
  private recited: RecitationState;
  private built: QuranPlayer | null = null;
  /** The voices that it was built for, or will be. */
  private key: string;
  private readonly flow: QuranFlow;
  /** The playlist whose own voice speaks, or null for the settings' voice. */
  private list: string | null = null;
  private readonly sleep: SleepTimer;
  /** The translation that is downloaded first, by its voice and surah, or "". */
  private translationWanted = '';
  /** The stored repeat when last seen: another choice there wins over the one held here. */
  private storedRepeat: string;
  private seenNotice: PlayerState['notice'] = null;
  /** A play beside the listener's own place, such as the ayah of the day. */
  private apart = false;

  constructor(private readonly ports: RecitationPorts) {
    const { repeat, repeatCount } = this.settings.player;
    this.storedRepeat = `${repeat}:${repeatCount}`;
    this.key = this.speakers.key;
    this.sleep = new SleepTimer(ports.timers, () => this.fallAsleep());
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
      open: (play) => this.open(play),
      silence: () => this.built?.stop(),
      player: () => this.recited.player,
      here: () => this.built?.currentRequest ?? { surah: 1, ayah: 1 },
      notify: ({ pending, next }) => this.notify({ waiting: pending, nextWait: next }),
    });
  }

  get state() {
    return this.recited;
  }

  /** Plays out of the network, and isn't on the phone yet. */
  isStreaming = (surah: number) => this.flow.isStreaming(surah);
  hasAudio = (surah: number) => this.ports.files(this.pack).has(surah);
  /** Who would say the translation of a surah, where that is wanted but neither on the phone nor on its way. */
  translationMissing = (surah: number): string | null => {
    const { second } = this.speakers;
    if (!second || this.ports.files(second).has(surah) || this.ports.downloads.queued(second, surah))
      return null;
    return second.voice;
  };

  // Playing

  /** `apart` leaves the listener's own place alone. */
  play(surah: number, ayah = 1, { stopAfter = 0, apart = false } = {}) {
    this.speak(null);
    this.start({ surah, ayah, stopAfter }, apart);
  }

  private start(play: PlayRequest, apart = false) {
    this.apart = apart;
    void this.flow.play(play);
  }

  private open({ surah, ayah, stopAfter, queue, goesOn }: PlayRequest) {
    const mode = goesOn ? 'next' : 'fresh';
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
    const part = items[Math.max(index, 0)];
    if (!part) return;
    this.speak(findPlaylist(id, this.settings.playlists) && id);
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

  /** To the surah beside the one that plays, or to the part beside it in a playlist. Returns its surah, 0 for none. */
  stepSurah(offset: 1 | -1): number {
    const from = this.recited.waiting ?? this.built?.currentRequest;
    if (!from || !isActive(this.recited.player)) return 0;
    const queue = from.queue && { ...from.queue, index: from.queue.index + offset };
    const part = queue ? queue.items[queue.index] : { surah: from.surah + offset, from: 1 };
    if (!part || !SURAHS[part.surah - 1]) return 0;
    this.start({ surah: part.surah, ayah: part.from, queue });
    return part.surah;
  }

  toggle = () => {
    this.flow.cancel();
    this.built?.toggle();
  };
  pause = () => {
    this.flow.cancel();
    this.built?.pause();
  };
  seekAyah = (ayah: number) => this.built?.seekAyah(ayah);
  stepAyah = (offset: number) => {
    if (isActive(this.recited.player)) this.built?.stepAyah(offset);
    else this.flow.stepPending(offset);
  };
  /** From 0 to 1. */
  seek = (fraction: number) => this.built?.seekFraction(fraction);
  seekMs = (ms: number) => this.built?.seekMs(ms);
  skipGap = () => this.built?.skipGap();
  /** Tries again what could not be had. */
  retryNext = () => this.flow.retry();
  networkBack = () => this.flow.networkBack();

  stop = () => {
    this.flow.reset();
    this.sleep.choose(null);
    if (this.built) this.built.stop();
    else this.notify({ player: { ...this.recited.player, status: 'idle', sleep: null } });
    this.speak(null);
  };

  /** A user who sleeps by now is not to be woken by what comes late. */
  private fallAsleep() {
    this.flow.cancel();
    if (this.built) this.built.fallAsleep();
    else this.notify({ player: { ...this.recited.player, sleep: null } });
  }

  // Choices

  setRepeat(change: Partial<RepeatSetting>) {
    this.notify({ repeat: { ...this.recited.repeat, ...change } });
    this.configure();
  }

  async setSleep(choice: SleepChoice | null) {
    if (await this.prepare()) this.player()?.setSleep(choice, this.ports.now());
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
    this.speak(this.list, this.goingOn);
    this.configure();
    this.built?.followWords(followWords && this.pack.kind === 'recitation');
  };

  /** To be called when a download has got on, or has stopped. */
  downloadMoved = () => {
    this.flow.downloadMoved();
    this.fetchTranslation();
    this.built?.loadTranslation();
  };

  /** Of a translation that is being downloaded, the surah that is heard comes first. */
  private fetchTranslation() {
    const { player } = this.recited;
    const { second } = this.speakers;
    const { downloads } = this.ports;
    const comes = second && isActive(player) && downloads.whole().includes(second.id);
    const wanted = comes ? `${second.id}:${player.surah}` : '';
    if (wanted === this.translationWanted) return;
    this.translationWanted = wanted;
    if (comes) downloads.add(second, [player.surah]);
  }

  private playerMoved(player: PlayerState) {
    const before = this.recited.player;
    this.notify({ player });
    if (player.status === 'idle') this.apart = false;
    const { repeat } = this.recited;
    // Another surah may sound on while the one with the range is on its way.
    const left = before.surah === repeat.range?.surah && isActive(player) && player.surah !== before.surah;
    const finished = player.notice?.kind === 'repeat-finished' && player.notice !== this.seenNotice;
    this.seenNotice = player.notice;
    if (finished || (left && repeat.what === 'range')) this.notify({ repeat: { ...repeat, ...OFF } });
    if (player.surah !== before.surah || player.ayah !== before.ayah || player.status !== before.status)
      this.keepPlace(player);
    if (player.surah !== before.surah) this.fetchTranslation();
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
    const { list } = this;
    return speakersOf(this.settings, list ? playlistVoice(this.ports.settings.read(), list) : null);
  }

  private get pack() {
    return this.speakers.pack;
  }

  /** What sounds, or is to sound as soon as it comes. */
  private get goingOn(): PlayRequest | null {
    const { player, waiting, nextWait } = this.recited;
    const coming = [waiting, nextWait].find((wait) => wait?.why === 'coming');
    if (coming) return coming;
    return this.built && wantsSound(player.status) ? this.built.currentRequest : null;
  }

  /**
   * Lets a playlist's own voice speak, or the settings' voice. When that is another one than before, the one that spoke
   * falls silent, and the new one says `goesOn`.
   */
  private speak(list: string | null, goesOn: PlayRequest | null = null) {
    this.list = list;
    const { key, pack, voice } = this.speakers;
    if (key === this.key) return;
    log('quran-voice-changed', { from: this.key, to: key });
    this.key = key;
    this.flow.reset();
    const { built, apart } = this;
    this.built = null;
    if (built) {
      built.release();
      // To a reader who has read on elsewhere, "idle" would say that nothing follows.
      this.playerMoved({ ...built.state, status: goesOn ? 'ended' : 'idle' });
    }
    this.notify({ pack: pack.id, voice });
    if (goesOn) this.start(goesOn, apart);
  }

  private get isPrepared() {
    return this.ports.timings.read(this.pack.id) !== null;
  }

  private prepare = async () => this.isPrepared || this.ports.timings.open(this.pack.id);

  private player(): QuranPlayer | null {
    if (this.built) return this.built;
    const { ports } = this;
    const { voice, pack, second, reciter } = this.speakers;
    const timings = ports.timings.read(pack.id);
    if (!timings) return null;
    ports.prepareSound();
    const player = new QuranPlayer(
      { voice: ports.media(), second: ports.media(), timers: ports.timers, sleep: this.sleep },
      {
        meta: pack,
        timings,
        files: this.flow.playerFiles(ports.files(pack)),
        ...(pack !== reciter && { preludes: ports.files(reciter) }),
      },
      (state) => this.built === player && this.playerMoved(state),
    );
    this.built = player;
    if (second) void this.translate(player, second);
    player.followWords(this.settings.followWords && pack.kind === 'recitation');
    this.configure();
    log('quran-player', { pack: pack.id, voice });
    return player;
  }

  /** Lets a second voice say each ayah as soon as its timings are there. Without them it is left out. */
  private async translate(player: QuranPlayer, second: QuranPack) {
    const { timings, files } = this.ports;
    if (!timings.read(second.id)) await timings.open(second.id);
    const found = timings.read(second.id);
    if (found && this.built === player) player.setTranslation({ timings: found, files: files(second) });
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
    this.built?.configure(options);
  }

  private notify(change: Partial<RecitationState>) {
    this.recited = { ...this.recited, ...change };
    this.ports.notify(this.recited);
  }
}
