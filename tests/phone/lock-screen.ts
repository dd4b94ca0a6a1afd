import type { AudioPlayer } from './audio-player';
import type { Device } from './device';

const START_MS = 50;
const STEP_SECONDS = 10;

/**
 * The controls on the lock screen, and the service behind them, without which Android soon ends the sounds of an app that
 * was left (`AudioControlsService.kt`). The buttons act on the player itself.
 */
export class LockScreen {
  private player: AudioPlayer | null = null;
  private leftAt = 0;

  constructor(private readonly device: Device) {
    device.watch(() => {
      this.leftAt = device.clock.now();
    });
  }

  read = () => this.player && { title: this.player.title, isPlaying: this.player.exo.isPlaying };

  /** Android refuses to start a service after the app was left: at first without a word, a minute later with an error. */
  show(player: AudioPlayer) {
    const { isAway, clock } = this.device;
    const awayMs = isAway && !this.player ? clock.now() - this.leftAt : 0;
    if (awayMs > 60_000) throw new Error('Not allowed to start service Intent: app is in background');
    if (awayMs > 5000) return;
    clock.after(START_MS, () => {
      if (!player.isReleased) this.player = player;
    });
  }

  hide(player: AudioPlayer) {
    if (this.player === player) this.player = null;
  }

  press = (button: 'play' | 'pause' | 'back' | 'forward') => {
    const exo = this.player?.exo;
    if (!exo) throw new Error('The lock screen has no buttons now');
    if (button === 'pause') return exo.pause();
    if (button !== 'play')
      return exo.seekTo(exo.currentTime + (button === 'back' ? -STEP_SECONDS : STEP_SECONDS));
    if (exo.state === 'idle') exo.open(exo.address, exo.currentTime);
    if (exo.state === 'ended') exo.seekTo(0);
    exo.play();
  };
}
