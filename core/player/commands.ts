import type { PlayerControl } from './system-hold';

const ACTIONS = ['play', 'pause', 'toggle', 'next', 'previous', 'stop'] as const;

/** A command from the lock screen, a headset or a keyboard. */
export type NowPlayingCommand = { action: (typeof ACTIONS)[number] } | { action: 'seek'; positionMs: number };

/** Reads a command that the phone sent. Null if it isn't one. */
export function readCommand(told: unknown): NowPlayingCommand | null {
  const { action: name, positionMs } = (told ?? {}) as { action?: unknown; positionMs?: unknown };
  const ms = Number(positionMs ?? Number.NaN);
  if (name === 'seek') return Number.isFinite(ms) ? { action: 'seek', positionMs: Math.max(ms, 0) } : null;
  const action = ACTIONS.find((each) => each === name);
  return action ? { action } : null;
}

export function runCommand(command: NowPlayingCommand, control: PlayerControl) {
  const status = control.status();
  const sounds = status === 'playing' || status === 'loading';
  const silent = status === 'idle' || status === 'unavailable' || status === 'error';
  switch (command.action) {
    case 'toggle':
      return runCommand({ action: sounds ? 'pause' : 'play' }, control);
    case 'play':
      if (status === 'paused' || status === 'ended') control.toggle();
      return;
    case 'pause':
      if (status === 'playing') control.pause();
      else if (status === 'loading') control.stop();
      return;
    case 'next':
    case 'previous':
      if (!silent) control.stepSurah(command.action === 'next' ? 1 : -1);
      return;
    case 'seek':
      if (!silent) control.seekMs(command.positionMs);
      return;
    case 'stop':
      if (status !== 'idle') control.stop();
  }
}
