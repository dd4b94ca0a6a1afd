import { SETTINGS_KEY } from '@/core/document/split-store';
import { expect, LONDONER, test as served } from '../kit';
import { type Phone, type Start, startPhone } from './phone';

type Options = Omit<Start, 'services' | 'runtime'> & { canListen: boolean };

/** Runs the app's Android build on a simulated phone, and fails if that reported errors. */
export const test = served.extend<Options & { phone: Phone }>({
  stored: [{ [SETTINGS_KEY]: LONDONER }, { option: true }],
  withOwn: [undefined, { option: true }],
  closed: [undefined, { option: true }],
  canListen: [true, { option: true }],
  allowed: [undefined, { option: true }],
  at: [undefined, { option: true }],
  size: [undefined, { option: true }],
  textSize: [undefined, { option: true }],
  phone: async ({ server, stored, withOwn, closed, canListen, allowed, at, size, textSize }, use) => {
    const runtime = canListen ? await import('onnxruntime-web') : undefined;
    const start = { stored, withOwn, closed, allowed, at, size, textSize, runtime };
    const phone = await startPhone({ ...start, services: server.address });
    await use(phone);
    phone.stop();
    expect(phone.problems).toEqual([]);
  },
});
