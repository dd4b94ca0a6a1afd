import { readdirSync, readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import type { Device } from './device';
import { request } from './network';

export type PlayerState = 'idle' | 'buffering' | 'ready' | 'ended';

type PlayerListener = {
  onItem(): void;
  onJump(): void;
  onError(reason: string): void;
  onState(state: PlayerState): void;
  onPlaying(isPlaying: boolean): void;
};

/** How long a sound takes to be ready: a new one, and after a jump. */
const OPEN_MS = 60;
const JUMP_MS = 20;
/** For how long it tries a source that doesn't answer. */
const RETRY_MS = 3000;
/** How far ahead a stream is loaded. */
const AHEAD_SECONDS = 50;

/**
 * Android's player, of the library media3. Each jump makes it load, a paused one, too. After its end a jump is enough to
 * make it sound again.
 */
export class ExoPlayer {
  state: PlayerState = 'idle';
  isPlaying = false;
  isLooping = false;
  address = '';
  /** In seconds. 0 until it is known. */
  duration = 0;
  private maySound = false;
  private rate = 1;
  /** Where it was, in seconds, and when. */
  private position = 0;
  private since = 0;
  private loadedUpTo = 0;
  private cancelLoading = () => {};
  private cancelNext = () => {};

  constructor(
    private readonly device: Device,
    private readonly listener: PlayerListener,
  ) {}

  get currentTime() {
    const ms = this.isPlaying ? this.device.clock.now() - this.since : 0;
    return Math.min(this.position + (ms / 1000) * this.rate, this.duration || Number.POSITIVE_INFINITY);
  }

  /** Opens a sound, or tries a failed one again. */
  open(address: string, position = 0) {
    const { device, listener } = this;
    this.cancelLoading();
    this.address = address;
    this.duration = 0;
    this.change({ state: 'buffering', position }, listener.onItem);
    let isWanted = true;
    this.cancelLoading = () => {
      isWanted = false;
    };
    secondsOf(device, address).then(
      (seconds) => isWanted && this.load(OPEN_MS, seconds),
      () => isWanted && this.load(RETRY_MS),
    );
  }

  /** Loads for a while. Without a length nothing comes. */
  private load(ms: number, seconds = 0) {
    this.cancelLoading();
    this.cancelLoading = this.device.clock.after(ms, () => {
      if (!seconds) return this.fail();
      this.duration = seconds;
      this.change({ state: 'ready' });
    });
  }

  private fail = () => this.change({ state: 'idle' }, () => this.listener.onError('Source error'));

  play = () => this.change({ maySound: true });
  pause = () => this.change({ maySound: false });

  seekTo(seconds: number) {
    const { duration, state, listener } = this;
    const position = Math.max(0, duration ? Math.min(seconds, duration) : seconds);
    this.change({ position, state: state === 'idle' ? state : 'buffering' }, listener.onJump);
    if (duration && state !== 'idle') this.load(JUMP_MS, duration);
  }

  setRate(rate: number) {
    this.change({});
    this.rate = rate;
    this.change({});
  }

  release() {
    this.cancelLoading();
    this.cancelNext();
    this.isPlaying = false;
  }

  /** Tells of a change in ExoPlayer's order: its cause, the state, whether it sounds. */
  private change(next: { state?: PlayerState; maySound?: boolean; position?: number }, tellCause = () => {}) {
    const { state: stateBefore, isPlaying: wasPlaying, listener } = this;
    const { state = stateBefore, maySound = this.maySound, position = this.currentTime } = next;
    this.state = state;
    this.maySound = maySound;
    this.position = position;
    this.since = this.device.clock.now();
    this.isPlaying = state === 'ready' && maySound;
    tellCause();
    if (state !== stateBefore) listener.onState(state);
    if (this.isPlaying !== wasPlaying) listener.onPlaying(this.isPlaying);
    this.cancelNext();
    if (this.isPlaying) this.goOn();
  }

  /** Plays on to the end, or as far as a stream has come. */
  private goOn() {
    const { device, duration, currentTime } = this;
    if (device.isOnline) this.loadedUpTo = currentTime + AHEAD_SECONDS;
    const left = duration - currentTime;
    const step = this.address.startsWith('http') ? Math.min(left, 1) : left;
    this.cancelNext = device.clock.after((step * 1000) / this.rate, () => {
      if (step < left) return this.currentTime < this.loadedUpTo ? this.goOn() : this.fail();
      if (!this.isLooping) return this.change({ state: 'ended' });
      this.change({ position: 0 }, this.listener.onItem);
    });
  }
}

/** The sounds in the app's package, by the names that Android gives them. */
const SOUNDS = { 'public/sounds': '', 'src/assets/audio': 'src_assets_audio_' };

function soundInApp(name: string) {
  for (const [folder, prefix] of Object.entries(SOUNDS))
    for (const file of readdirSync(folder))
      if (prefix + file.replace(/\.mp3$|[^a-z0-9_]/g, '') === name) return readFileSync(`${folder}/${file}`);
  throw new Error(`The app has no sound ${name}`);
}

/** How long an MP3 lasts, in seconds. The header of its first frame tells how many bytes a millisecond has. */
async function secondsOf(device: Device, address: string) {
  if (!address.startsWith('http')) {
    const file = address.startsWith('file:') ? readFileSync(fileURLToPath(address)) : soundInApp(address);
    return file.length / bytesPerSecond(file);
  }
  const answer = await request(device, address, { headers: { range: 'bytes=0-3' } });
  const [, size] = /\/(\d+)$/.exec(answer.headers.get('content-range') ?? '') ?? [];
  return Number(size) / bytesPerSecond(new Uint8Array(await device.clock.during(answer.arrayBuffer())));
}

const bytesPerSecond = (header: Uint8Array) => (header[2] >> 4) * 1000;
