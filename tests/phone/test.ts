import { SETTINGS_KEY } from '@/core/document/split-store';
import { expect, LONDONER, test as served } from '../kit';
import { startPhone } from './phone';

/** Runs the app's Android build on a simulated phone, and fails if that reported errors. */
export const test = served.extend<{
  stored: Record<string, unknown>;
  withOwn: boolean;
  closed: boolean;
  at: string | undefined;
  phone: Awaited<ReturnType<typeof startPhone>>;
}>({
  stored: [{ [SETTINGS_KEY]: LONDONER }, { option: true }],
  withOwn: [true, { option: true }],
  closed: [false, { option: true }],
  at: [undefined, { option: true }],
  phone: async ({ server, stored, withOwn, closed, at }, use) => {
    const phone = await startPhone({ stored, withOwn, closed, at, services: server.address });
    await use(phone);
    phone.stop();
    expect(phone.problems).toEqual([]);
  },
});
