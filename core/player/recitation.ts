import type { PackDownloads } from '@/core/content/pack-downloads';
import type { QuranPack } from '@/core/content/terms';
import type { Settings } from '@/core/document/document';
import { settingsField, subfield } from '@/core/document/settings-fields';
import type { VoiceMode } from '@/core/document/terms';
import { SURAHS } from '@/core/quran/surahs';
import type { Portion } from '@/core/quran/units';
import { CurrentVoice, type VoicePorts } from './current-voice';
import { wantsSound } from './focus-keeper';
import type { PlayerEvent, QuranPlayer } from './player';
import { findPlaylist, playlistPartAt } from './playlists';
import { QuranFlow, type QuranFlowPorts } from './quran-flow';
import { type SleepChoice, SleepTimer } from './sleep';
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
} from './state';

/** The recitation as every screen sees it. */
export type RecitationState = {
  player: PlayerState;
  /** A play that waits for its file. */
  waiting: PendingPlay | null;
  /** The next surah, if it has to wait for its file. */
  nextWait: NextWait | null;
  repeat: RepeatSetting;
  /** What is heard: the reciter, the translation, or each ayah in both. */
  voice: VoiceMode;
  /** The id of the pack whose voice speaks. */
  pack: string;
};

type RecitationPorts = VoicePorts & {
  settings: { update(change: (now: Settings) => Settings): boolean };
  downloads: PackDownloads;
  network: Pick<QuranFlowPorts, 'server' | 'sizeAt' | 'offline'>;
  now(): number;
  notify(recited: RecitationState): void;
};

/**
 * The recitation that all screens share. Takes their commands, publishes its state, and saves where the user listens.
 * CurrentVoice says who recites, QuranFlow gets the files, and QuranPlayer decides what follows each ayah.
 */
export class Recitation {
  private current: RecitationState;
  private readonly voice: CurrentVoice;
  private player: QuranPlayer | null = null;
  private readonly flow: QuranFlow;
  private readonly sleep: SleepTimer;
  /** Voice and surah of the translation that was last put first among the downloads, or "". */
  private translationFirst = '';
  /** The repeat in the settings when last read. When it changes there, it replaces the one chosen in the player. */
  private storedRepeat: string;
  /** Whether this play leaves the user's saved place alone, as the ayah of the day does. */
  private apart = false;

  constructor(private readonly ports: RecitationPorts) {
    const { repeat, repeatCount } = this.settings.player;
    this.storedRepeat = `${repeat}:${repeatCount}`;
    this.voice = new CurrentVoice(ports);
    this.sleep = new SleepTimer(ports.timers, () => this.fallAsleep());
    this.current = {
      player: IDLE_PLAYER_STATE,
      waiting: null,
      nextWait: null,
      repeat: { what: repeat, count: repeatCount, range: null, gapMs: 0 },
      voice: this.settings.player.voice,
      pack: this.voice.pack.id,
    };
    this.flow = new QuranFlow({
      ...ports.network,
      voice: this.voice,
      downloads: ports.downloads,
      now: ports.now,
      open: (play) => this.open(play),
      silence: () => this.player?.stop(),
      player: () => this.current.player,
      currentRequest: () => this.player?.currentRequest ?? { surah: 1, ayah: 1 },
      notify: ({ pending, next }) => this.notify({ waiting: pending, nextWait: next }),
    });
  }

  get state() {
    return this.current;
  }

  /** Whether a surah streams, because it isn't on the phone yet. */
  isStreaming = (surah: number) => this.flow.isStreaming(surah);
  hasAudio = (surah: number) => this.voice.has(surah);
  /** The voice of a surah's translation, if the user wants it but it is neither on the phone nor on its way. */
  translationMissing = (surah: number): QuranPack | null => {
    const { translation } = this.voice.speakers;
    if (
      !translation ||
      this.ports.files(translation).has(surah) ||
      this.ports.downloads.queued(translation, surah)
    )
      return null;
    return translation;
  };

  // Playing

  /** `apart` leaves the user's saved place alone. */
  play(surah: number, ayah = 1, { stopAfter = 0, apart = false } = {}) {
    this.selectVoice(null);
    this.start({ surah, ayah, stopAfter }, apart);
  }

  private start(play: PlayRequest, apart = false) {
    this.apart = apart;
    void this.flow.play(play);
  }

  private open({ surah, ayah, stopAfter, queue, goesOn }: PlayRequest) {
    const mode = goesOn ? 'next' : 'fresh';
    const player = this.openPlayer();
    this.configure(); // the user may have chosen a range of the new surah
    if (queue) player?.openQueue(queue, ayah, mode);
    else player?.open(surah, ayah, mode, stopAfter);
  }

  /** Plays parts one after the other. Downloads them in time, the first one before anything plays. */
  playQueue(
    items: readonly Portion[],
    { index = 0, label = '', id = null, startAyah = 0 }: Partial<Queue> & { startAyah?: number } = {},
  ) {
    const part = items[Math.max(index, 0)];
    if (!part) return;
    this.selectVoice(findPlaylist(id, this.settings.playlists) && id);
    this.start({ surah: part.surah, ayah: startAyah || part.from, queue: { items, index, label, id } });
  }

  /** Returns false if there is no such playlist, or if it is empty. */
  playPlaylist(id: string, index = 0, startAyah = 0): boolean {
    const list = findPlaylist(id, this.settings.playlists);
    if (!list?.items.length) return false;
    this.playQueue(list.items, { index, label: list.name, id, startAyah });
    return true;
  }

  /** Plays on from where the user stopped listening. */
  resumeHeard() {
    const { heard, playlists } = this.settings;
    if (!heard) return;
    const list = findPlaylist(heard.playlist, playlists);
    const index = list ? playlistPartAt(list.items, heard.surah, heard.ayah) : -1;
    if (list && index >= 0) this.playPlaylist(list.id, index, heard.ayah);
    else this.play(heard.surah, heard.ayah);
  }

  /** Downloads surahs of the current voice. */
  fetchSurahs = (surahs: readonly number[]) => this.ports.downloads.add(this.voice.pack, surahs);

  /** Plays the next or previous surah, or part of the playlist. Returns its surah, or 0 if there is none. */
  stepSurah(offset: 1 | -1): number {
    const from = this.current.waiting ?? this.player?.currentRequest;
    if (!from || !isActive(this.current.player)) return 0;
    const queue = from.queue && { ...from.queue, index: from.queue.index + offset };
    const part = queue ? queue.items[queue.index] : { surah: from.surah + offset, from: 1 };
    if (!part || !SURAHS[part.surah - 1]) return 0;
    this.start({ surah: part.surah, ayah: part.from, queue });
    return part.surah;
  }

  toggle = () => {
    this.flow.cancel();
    this.player?.toggle();
  };
  pause = () => {
    this.flow.cancel();
    this.player?.pause();
  };
  seekAyah = (ayah: number) => this.player?.seekAyah(ayah);
  stepAyah = (offset: number) => {
    if (isActive(this.current.player)) this.player?.stepAyah(offset);
    else this.flow.stepPending(offset);
  };
  /** From 0 to 1. */
  seek = (fraction: number) => this.player?.seekFraction(fraction);
  seekMs = (ms: number) => this.player?.seekMs(ms);
  skipGap = () => this.player?.skipGap();
  /** Tries a failed download again. */
  retryNext = () => this.flow.retry();
  networkBack = () => this.flow.networkBack();

  stop = () => {
    this.flow.reset();
    this.sleep.choose(null);
    if (this.player) this.player.stop();
    else this.notify({ player: { ...this.current.player, status: 'idle', sleep: null } });
    this.selectVoice(null);
  };

  /** Also cancels what waits for its file, which would wake the user. */
  private fallAsleep() {
    this.flow.cancel();
    if (this.player) this.player.fallAsleep();
    else this.notify({ player: { ...this.current.player, sleep: null } });
  }

  // Choices

  setRepeat(change: Partial<RepeatSetting>) {
    this.notify({ repeat: { ...this.current.repeat, ...change } });
    this.configure();
  }

  async setSleep(choice: SleepChoice | null) {
    if (await this.voice.prepare()) this.openPlayer()?.setSleep(choice, this.ports.now());
  }

  setRate = (rate: Settings['quran']['player']['rate']) =>
    this.ports.settings.update((now) =>
      subfield(subfield(settingsField('quran'), 'player'), 'rate').set(now, rate),
    );

  // Changes from outside

  /** Call this when the settings or the list of voices have changed. */
  settingsMoved = () => {
    const { player } = this.settings;
    const stored = `${player.repeat}:${player.repeatCount}`;
    if (stored !== this.storedRepeat) {
      this.storedRepeat = stored;
      const { range, gapMs } = this.current.repeat;
      const ranged = player.repeat === 'range' ? range : null;
      this.notify({ repeat: { what: player.repeat, count: player.repeatCount, range: ranged, gapMs } });
    }
    this.selectVoice(this.voice.playlist, this.ongoingRequest);
    this.applySettings();
  };

  /** Call this when a download has progressed or stopped. */
  downloadMoved = () => {
    this.flow.downloadMoved();
    this.putTranslationFirst();
    this.player?.loadTranslation();
  };

  /** Puts the current surah first while the translation is being downloaded. */
  private putTranslationFirst() {
    const { player } = this.current;
    const { translation } = this.voice.speakers;
    const { downloads } = this.ports;
    const isDownloading = translation && isActive(player) && downloads.wholeVoices().includes(translation.id);
    const first = isDownloading ? `${translation.id}:${player.surah}` : '';
    if (first === this.translationFirst) return;
    this.translationFirst = first;
    if (isDownloading) downloads.add(translation, [player.surah]);
  }

  // What the player tells

  private playerMoved(player: PlayerState, event: PlayerEvent | null) {
    this.notify({ player });
    if (!this.player) return; // a listener has ended it
    if (event) this.handle(event, player);
    if (isActive(player)) this.flow.lookAhead(player.surah, this.settings.player.continueNext);
  }

  private handle(event: PlayerEvent, player: PlayerState) {
    switch (event.kind) {
      case 'surah-changed': {
        const { repeat, waiting } = this.current;
        // Another surah may still play while the one with the range is being downloaded.
        const hasLeft = repeat.range && ![player.surah, waiting?.surah].includes(repeat.range.surah);
        if (repeat.what === 'range' && hasLeft && isActive(player)) this.turnRepeatOff();
        return this.putTranslationFirst();
      }
      case 'ayah-recited':
        return this.savePlace(player);
      case 'repeat-finished':
        return this.turnRepeatOff();
      case 'next-missing':
        return this.flow.playMissing(event.part);
      case 'failed':
        return this.flow.playerFailed(event.wasPaused);
    }
  }

  /** Shows the repeat as off. The player has already turned it off. */
  private turnRepeatOff() {
    this.notify({ repeat: { ...this.current.repeat, what: 'off', range: null } });
  }

  private savePlace({ surah, ayah, queue }: PlayerState) {
    if (this.apart) return;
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

  /** What is playing, or will play as soon as it is downloaded. */
  private get ongoingRequest(): PlayRequest | null {
    const { player, waiting, nextWait } = this.current;
    const coming = [waiting, nextWait].find((wait) => wait?.why === 'coming');
    if (coming) return coming;
    return this.player && wantsSound(player.status) ? this.player.currentRequest : null;
  }

  /**
   * Selects the voice of a playlist, or with null the settings' voice. If it is a new one, ends the old voice's player
   * and plays `request` in the new voice.
   */
  private selectVoice(playlist: string | null, request: PlayRequest | null = null) {
    if (!this.voice.select(playlist)) return;
    this.flow.reset();
    const { player } = this;
    this.player = null;
    if (player) {
      player.release();
      // "idle" would tell the reader's screen that nothing follows.
      this.notify({ player: { ...player.state, status: request ? 'ended' : 'idle' } });
    }
    const { pack, voice } = this.voice.speakers;
    this.notify({ pack: pack.id, voice });
    if (request) void this.flow.play(request);
  }

  private openPlayer(): QuranPlayer | null {
    if (this.player) return this.player;
    const player: QuranPlayer | null = this.voice.buildPlayer(
      this.sleep,
      this.flow.playerFiles,
      (state, event) => this.player === player && this.playerMoved(state, event),
    );
    this.player = player;
    this.applySettings();
    return player;
  }

  private applySettings() {
    this.configure();
    this.player?.followWords(this.settings.followWords && this.voice.pack.kind === 'recitation');
  }

  private configure() {
    const { what, count, range, gapMs } = this.current.repeat;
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
    this.player?.configure(options);
  }

  private notify(change: Partial<RecitationState>) {
    this.current = { ...this.current, ...change };
    this.ports.notify(this.current);
  }
}
