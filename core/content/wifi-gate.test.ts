import { beforeEach, expect, test } from 'vitest';
import { WifiGate } from './wifi-gate';

const WIFI = { wifi: true, connected: true };
const MOBILE = { wifi: false, connected: true };
const UNKNOWN = { wifi: false, connected: null };
const NONE = { wifi: false, connected: false };

let now: { wifi: boolean; connected: boolean | null };
let wifiOnly: boolean;
let answer: 'wait' | 'go' | null;
let told: string[];
let moveTo: (state: typeof now) => void;
let gate: WifiGate;

beforeEach(() => {
  told = [];
  gate = new WifiGate({
    network: {
      now: async () => now,
      watch: (notify) => {
        moveTo = (state) => {
          now = state;
          notify(state);
        };
        return () => {};
      },
    },
    wifiOnly: () => wifiOnly,
    ask: async (bytes) => {
      told.push(`ask ${bytes}`);
      return answer;
    },
    say: (key) => told.push(key),
    log: () => {},
  });
});

/** A download that records its calls. */
function pack(id: string) {
  let running = false;
  const set = (on: boolean) => () => {
    running = on;
    told.push(`${on ? 'start' : 'stop'} ${id}`);
  };
  return { running: () => running, start: set(true), stop: set(false) };
}

test.each<[boolean, typeof now, 'wait' | 'go' | null, string[], boolean]>([
  [true, WIFI, null, ['start a'], false],
  [true, MOBILE, 'go', ['ask 9', 'start a'], false],
  [true, MOBILE, 'wait', ['ask 9'], true],
  [true, MOBILE, null, ['ask 9'], false],
  [true, UNKNOWN, 'wait', ['ask 9'], true],
  [true, NONE, 'go', ['downloads.offline.wait'], true],
  [false, MOBILE, null, ['start a'], false],
  [false, UNKNOWN, null, ['start a'], false],
  [false, NONE, null, ['downloads.offline'], false],
])('Wi-Fi only: %s, network: %j, answer: %s', async (only, state, given, steps, waits) => {
  [wifiOnly, now, answer] = [only, state, given];
  await gate.gatedStart('a', 9, pack('a'));
  expect([told, gate.isWaiting('a')]).toEqual([steps, waits]);
});

test('two quick taps ask one question', async () => {
  [wifiOnly, now, answer] = [true, MOBILE, 'wait'];
  await Promise.all([gate.gatedStart('a', 9, pack('a')), gate.gatedStart('a', 9, pack('a'))]);
  expect(told).toEqual(['ask 9']);
  await gate.gatedStart('a', 9, pack('a'));
  expect(told).toEqual(['ask 9', 'ask 9']);
});

test('what runs on Wi-Fi waits while the phone is away from it; what was allowed to go on does', async () => {
  [wifiOnly, now, answer] = [true, MOBILE, 'go'];
  await gate.gatedStart('allowed', 9, pack('allowed'));
  moveTo(WIFI);
  await gate.gatedStart('a', 9, pack('a'));
  await gate.gatedStart('stopped', 9, pack('stopped'));
  gate.forget('stopped');
  told = [];
  moveTo(MOBILE);
  moveTo(NONE);
  moveTo(MOBILE);
  expect([told, gate.isWaiting('a')]).toEqual([['stop a'], true]);
  moveTo(WIFI);
  expect([told, gate.isWaiting('a')]).toEqual([['stop a', 'start a'], false]);
});

test('without the rule, what waits goes on as soon as there is a network', async () => {
  [wifiOnly, now] = [true, NONE];
  await gate.gatedStart('a', 9, pack('a'));
  wifiOnly = false;
  told = [];
  await gate.recheck();
  expect(told).toEqual([]);
  moveTo(MOBILE);
  expect(told).toEqual(['start a']);
});

test('a download of an earlier run goes on by itself, but never unasked on mobile data', async () => {
  [wifiOnly, now] = [true, MOBILE];
  await gate.resumeWhenAllowed('a', pack('a'));
  expect([told, gate.isWaiting('a')]).toEqual([[], true]);
  moveTo(WIFI);
  expect([told, gate.isWaiting('a')]).toEqual([['start a'], false]);
});
