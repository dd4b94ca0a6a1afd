import { AudioFocus, type FocusChange, type Sounder } from './audio-focus';
import { AudioPlayer } from './audio-player';
import type { Device } from './device';
import { LockScreen } from './lock-screen';

/** How long the app takes to hear of something, and to act on it. */
const HEARS_MS = 20;

/** The player library (`AudioModule.kt`). */
export class AudioModule {
  /** The players that it pauses for other sounds. */
  readonly players = new Set<AudioPlayer>();
  /** All that can sound, also those that it has forgotten. */
  readonly existing = new Set<AudioPlayer>();
  mode: Record<string, unknown> = {};
  private hasFocus = false;

  constructor(
    readonly device: Device,
    readonly lockScreen: LockScreen,
    private readonly focus: AudioFocus,
  ) {}

  private readonly sounder: Sounder = {
    isBrief: true,
    tell: (change) => {
      this.hasFocus = change === 'back';
      if (change === 'back') this.resume();
      else if (change === 'lent') this.interrupt();
      else for (const { exo } of this.players) exo.pause();
    },
  };

  requestFocus() {
    if (this.hasFocus || this.mode.interruptionMode === 'mixWithOthers') return;
    this.hasFocus = this.focus.request(this.sounder);
  }

  /** Called whenever a player falls silent, also if it only loads. */
  releaseFocus() {
    if (!this.hasFocus || [...this.players].some(({ exo }) => exo.isPlaying)) return;
    this.hasFocus = false;
    this.focus.abandon(this.sounder);
  }

  private interrupt() {
    for (const player of this.players) {
      if (!player.exo.isPlaying) continue;
      player.isPaused = true;
      player.exo.pause();
    }
  }

  private resume() {
    for (const player of this.players) {
      if (!player.isPaused) continue;
      player.isPaused = false;
      player.exo.play();
    }
  }

  /** Called when the app is left or opened again. Unless its mode allows more, it only sounds while it is open. */
  moved() {
    if (this.mode.shouldPlayInBackground) return;
    if (this.device.isAway) return this.interrupt();
    if ([...this.players].some(({ isPaused }) => isPaused)) this.requestFocus();
    this.resume();
  }

  /** Ends with the app (`OnDestroy`). */
  end() {
    for (const player of this.existing) player.release();
    this.players.clear();
    this.focus.abandon(this.sounder);
  }

  /** Lets the app hear of something, once it has time. */
  later(tell = () => {}): Promise<void> {
    return new Promise((done) => {
      this.device.clock.after(HEARS_MS, () => {
        try {
          tell();
        } catch (error) {
          this.device.problem(error);
        }
        done();
      });
    });
  }
}

/** What the user hears, from the app and from the rest of the phone. */
export function makeSound(device: Device) {
  const focus = new AudioFocus();
  const lockScreen = new LockScreen(device);
  let audio = new AudioModule(device, lockScreen, focus);
  device.watch(() => audio.moved());

  const end = () => audio.end();
  const expo = () => {
    const module = new AudioModule(device, lockScreen, focus);
    audio = module;
    class OwnPlayer extends AudioPlayer {
      constructor(source: { uri: string } | null, tickMs: number) {
        super(module, source, tickMs);
      }
    }
    return {
      ExpoAudio: {
        AudioPlayer: OwnPlayer,
        setAudioModeAsync: async (mode: Record<string, unknown>) => {
          module.mode = mode;
        },
      },
    };
  };

  /** The app's sounds that are heard now, such as "rovask/112.mp3", and how far they are. */
  const sounds = () =>
    [...audio.existing].flatMap(({ exo: { isPlaying, address, currentTime } }) =>
      isPlaying ? { file: address.split('/').slice(-2).join('/'), ms: currentTime * 1000 } : [],
    );
  const call: Sounder = { isCall: true, isBrief: true, tell() {} };
  const otherApp = {
    isPlaying: false,
    isBrief: false,
    tell(change: FocusChange) {
      otherApp.isPlaying = change === 'back';
    },
  };
  const controls = {
    sounds,
    audioMode: () => audio.mode,
    lockScreen: lockScreen.read,
    pressOnLockScreen: lockScreen.press,
    call: () => void focus.request(call),
    hangUp: () => focus.abandon(call),
    playElsewhere: () => {
      otherApp.isPlaying = focus.request(otherApp);
    },
    isOtherAppPlaying: () => otherApp.isPlaying,
  };
  const endOthers = () => {
    const nobody: Sounder = { isBrief: false, tell() {} };
    focus.request(nobody);
    focus.abandon(nobody);
  };
  return { expo, end, controls, isInCall: () => focus.isInCall, endOthers };
}
