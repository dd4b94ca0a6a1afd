import { playHaptic } from '@/src/platform/haptics';
import { settings } from '@/src/state/settings';

const wait = (ms: number) => new Promise((next) => setTimeout(next, ms));

const PATTERNS = {
  tick: () => playHaptic('tick'),
  clean: () => playHaptic('medium'),
  slip: async () => {
    await playHaptic('heavy');
    await wait(140);
    await playHaptic('heavy');
  },
  stall: async () => {
    await playHaptic('warning');
    await wait(90);
    await playHaptic('heavy');
    await wait(90);
    await playHaptic('heavy');
  },
};

/** Vibrates with the result, for users who recite with closed eyes. */
export function hapticMark(mark: keyof typeof PATTERNS) {
  if (settings.read().hifz.haptics) void PATTERNS[mark]();
}
