import { feel } from '@/src/platform/haptics';
import { settings } from '@/src/state/settings';

const wait = (ms: number) => new Promise((next) => setTimeout(next, ms));

const PATTERNS = {
  clean: () => feel('medium'),
  slip: async () => {
    await feel('heavy');
    await wait(140);
    await feel('heavy');
  },
  stall: async () => {
    await feel('warning');
    await wait(90);
    await feel('heavy');
    await wait(90);
    await feel('heavy');
  },
};

/** Vibrates with the result, for users who recite with closed eyes. */
export function hapticMark(mark: keyof typeof PATTERNS) {
  if (settings.read().hifz.haptics) void PATTERNS[mark]();
}
