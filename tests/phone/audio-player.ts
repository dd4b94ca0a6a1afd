import { ExoPlayer, type PlayerState } from './exo-player';
import { Native } from './native';
import type { AudioModule } from './sound';

type Source = { uri: string };
type Metadata = { title: string };

/**
 * The player library's player (`AudioPlayer.kt`, `BaseAudioPlayer.kt`). The app hears later of each change, as it was when
 * it happened.
 */
export class AudioPlayer extends Native {
  readonly exo: ExoPlayer;
  /** Paused by the system, which will also play it again. */
  isPaused = false;
  isReleased = false;
  title = '';
  /** Whether it sounds, or would if it weren't loading. */
  private isMeantToSound = false;
  private stopTicks = () => {};

  constructor(
    private readonly audio: AudioModule,
    source: Source | null,
    private readonly tickMs: number,
  ) {
    super();
    this.exo = new ExoPlayer(audio.device, {
      onItem: () => this.tell(),
      onJump: () => this.tell(),
      onError: (error) => this.tell({ error }),
      onState: (state) => this.changeState(state),
      onPlaying: (isPlaying) => this.changePlaying(isPlaying),
    });
    audio.existing.add(this);
    audio.players.add(this);
    if (source) this.exo.open(source.uri);
  }

  private changeState(state: PlayerState) {
    const didJustFinish = state === 'ended';
    if (didJustFinish) this.isMeantToSound = false;
    this.tell({ didJustFinish });
  }

  private changePlaying(isPlaying: boolean) {
    this.stopTicks();
    if (isPlaying) this.stopTicks = this.audio.device.clock.every(this.tickMs, () => this.tell());
    else this.audio.releaseFocus();
    if (!isPlaying && /ended|buffering/.test(this.exo.state)) return;
    this.isMeantToSound = isPlaying;
    this.tell();
  }

  private tell(more: object = {}) {
    const { state, isPlaying, currentTime, duration } = this.exo;
    const isBuffering = state === 'buffering';
    const status = {
      currentTime,
      duration,
      playbackState: state,
      playing: isBuffering ? this.isMeantToSound : isPlaying,
      isLoaded: state === 'ready' || state === 'ended',
      isBuffering,
      didJustFinish: false,
      error: null,
      ...more,
    };
    void this.audio.later(() => this.emit('playbackStatusUpdate', status));
  }

  get playing() {
    return this.exo.isPlaying;
  }
  get currentTime() {
    return this.exo.currentTime;
  }
  get duration() {
    return this.exo.duration;
  }
  get loop() {
    return this.exo.isLooping;
  }
  set loop(isLooping: boolean) {
    this.exo.isLooping = isLooping;
  }

  /** Nothing else asks for the audio focus. */
  play() {
    this.audio.requestFocus();
    this.exo.play();
  }
  pause() {
    this.exo.pause();
  }
  replace({ uri }: Source) {
    const wasPlaying = this.exo.isPlaying;
    this.exo.open(uri);
    if (wasPlaying) this.play();
  }
  seekTo(seconds: number) {
    this.exo.seekTo(seconds);
    return this.audio.later();
  }
  setPlaybackRate(rate: number) {
    this.exo.setRate(Math.min(Math.max(rate, 0.1), 2));
  }

  setActiveForLockScreen(_: true, { title }: Metadata) {
    this.title = title;
    this.audio.lockScreen.show(this);
  }
  updateLockScreenMetadata({ title }: Metadata) {
    this.title = title;
  }
  clearLockScreenControls() {
    this.audio.lockScreen.hide(this);
  }

  /** Only lets the library forget it: it plays on. */
  remove() {
    this.audio.players.delete(this);
  }

  /** Ends it. Whatever it is asked from now on throws (`SharedObjectRegistry.kt`). */
  release() {
    if (this.isReleased) return;
    this.isReleased = true;
    this.audio.existing.delete(this);
    this.audio.lockScreen.hide(this);
    this.stopTicks();
    this.exo.release();
    this.removeAllListeners('playbackStatusUpdate');
    for (const name of Object.getOwnPropertyNames(AudioPlayer.prototype)) {
      const refuse = () => {
        const error = new Error(`A released player was asked for “${name}”`);
        this.audio.device.problem(error);
        throw error;
      };
      if (name !== 'constructor' && name !== 'release')
        Object.defineProperty(this, name, { get: refuse, set: refuse });
    }
  }
}
