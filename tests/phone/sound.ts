import type { Device } from './device';
import { Native } from './native';
import type { Permissions } from './permissions';

/** A player whose sounds all last a moment. */
export function makeSound({ clock }: Device, permissions: Permissions) {
  const SECONDS = 0.3;
  /** The played sounds, in order. */
  const played: string[] = [];
  /** The titles on the lock screen, in order. */
  const lockScreen: string[] = [];
  let mode: Record<string, unknown> | null = null;

  class AudioPlayer extends Native {
    playing = false;
    currentTime = 0;
    readonly duration = SECONDS;
    private cancelEnd = () => {};
    private source = '';
    replace({ uri }: { uri: string }) {
      this.source = uri;
      this.currentTime = 0;
      clock.after(0, () => this.news());
    }
    play() {
      this.playing = true;
      played.push(decodeURI(this.source.slice(this.source.lastIndexOf('/') + 1)));
      this.news();
      this.cancelEnd = clock.after(SECONDS * 1000, () => {
        this.playing = false;
        this.news({ didJustFinish: true, playbackState: 'ended' });
      });
    }
    pause() {
      this.cancelEnd();
      this.playing = false;
    }
    async seekTo(seconds: number) {
      this.currentTime = seconds;
    }
    setPlaybackRate() {}
    setActiveForLockScreen(_: boolean, { title }: { title: string }) {
      lockScreen.push(title);
    }
    updateLockScreenMetadata({ title }: { title: string }) {
      lockScreen.push(title);
    }
    clearLockScreenControls() {}
    remove() {}
    release() {
      this.pause();
    }
    private news(more: object = {}) {
      const { playing, currentTime } = this;
      const state = { isLoaded: true, duration: SECONDS, isBuffering: false, playbackState: 'ready' };
      this.emit('playbackStatusUpdate', { ...state, playing, currentTime, ...more });
    }
  }
  const expo = () => ({
    ExpoAudio: {
      AudioPlayer,
      setAudioModeAsync: async (next: Record<string, unknown>) => {
        mode = next;
      },
      getRecordingPermissionsAsync: () => permissions.read('microphone'),
      requestRecordingPermissionsAsync: () => permissions.ask('microphone'),
    },
  });
  return { expo, controls: { played, lockScreen, audioMode: () => mode } };
}
