import { SETTINGS_KEY } from '@/core/document/split-store';
import { expect, LONDONER, test as served } from '../kit';
import type { Permission } from './permissions';
import { startPhone } from './phone';

/** Runs the app's Android build on a simulated phone, and fails if that reported errors. */
export const test = served.extend<{
  stored: Record<string, unknown>;
  withOwn: boolean;
  closed: boolean;
  canListen: boolean;
  allowed: readonly Permission[];
  at: string | undefined;
  size: readonly [number, number];
  textSize: number;
  phone: Awaited<ReturnType<typeof startPhone>>;
}>({
  stored: [{ [SETTINGS_KEY]: LONDONER }, { option: true }],
  withOwn: [true, { option: true }],
  closed: [false, { option: true }],
  canListen: [true, { option: true }],
  allowed: [['notices'], { option: true }],
  at: [undefined, { option: true }],
  size: [[390, 844], { option: true }],
  textSize: [1, { option: true }],
  phone: async ({ server, stored, withOwn, closed, canListen, allowed, at, size, textSize }, use) => {
    const runtime = canListen ? await import('onnxruntime-web') : undefined;
    const start = { stored, withOwn, closed, allowed, at, size, textSize, runtime };
    const phone = await startPhone({ ...start, services: server.address });
    await use(phone);
    phone.stop();
    expect(phone.problems).toEqual([]);
  },
});
