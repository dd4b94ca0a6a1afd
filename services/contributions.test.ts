// @vitest-environment node

import { randomBytes } from 'node:crypto';
import { ed25519, x25519 } from '@noble/curves/ed25519.js';
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { expect, test, vi } from 'vitest';
import { pcm16, tar, untar, wavHeader } from '@/core/listening/contribution/archive';
import { checkInvite, formatInviteCode } from '@/core/listening/contribution/invite';
import type { ContributionMeta } from '@/core/listening/contribution/meta';
import { boxKey, seal, unseal } from '@/core/listening/contribution/seal';
import { ContributionSender, type SendingPorts } from '@/core/listening/contribution/sender';
import { contributions } from './contributions';

const random = (count: number) => new Uint8Array(randomBytes(count));
const issuer = random(32);
const invites = ed25519.getPublicKey(issuer);
const secret = random(32);
const DAY = 86_400_000;
const NOW = 20_000 * DAY + 5;
const code = formatInviteCode('0123456789ab', NOW, (payload) => ed25519.sign(payload, issuer));
const ID = 'aaaabbbbcccc';

test('a box is the one that everybody else makes', async () => {
  // NaCl's published example.
  const alice = hexToBytes('8520f0098930a754748b7ddcb43ef75a0dbf3a0d26381af4eba4a98eaa9b4e6a');
  const bob = hexToBytes('5dab087e624a8a4b79e17f8b83800ee66f3bb1292618b6fd1c2f8b27ff88e0eb');
  expect(bytesToHex(boxKey(bob, alice))).toBe(
    '1b27556473e985d462cd51197a9a46c76009549eac6474f206c4ee0844f68389',
  );
  const rest = vi.fn(async () => {});
  const long = random(200_001);
  const sealed = await seal(long, x25519.getPublicKey(secret), random, rest);
  expect(sealed).toHaveLength(61 + 16 + long.length);
  expect(unseal(sealed, secret)).toEqual(long);
  expect(rest).toHaveBeenCalledTimes(7); // it pauses, so that the screen keeps responding
  expect(unseal(sealed, random(32))).toBeNull();
  const altered = sealed.map((byte, at) => (at === 70 ? byte ^ 1 : byte));
  expect(unseal(altered, secret)).toBeNull();
});

test('an invite is read however it was pasted, until the end of its last day', () => {
  const read = (text: string, at = NOW) => {
    const checked = checkInvite(text, invites, at);
    return checked.ok ? checked.invite.contributorId : checked.reason;
  };
  expect(code).toHaveLength(145);
  const pasted = [
    code,
    ` ${code.toLowerCase().replaceAll('-', ' ')}\n`,
    code.slice(3),
    code.replaceAll('-', ''),
    code.replaceAll('0', 'O'),
  ];
  expect(pasted.map((text) => read(text))).toEqual(Array(5).fill('0123456789ab'));
  expect([read(code, 20_001 * DAY - 1), read(code, 20_001 * DAY)]).toEqual(['0123456789ab', 'expired']);
  const forged = code.slice(0, 40) + (code[40] === '7' ? '8' : '7') + code.slice(41);
  expect([read('hello'), read(code.slice(0, 100)), read(forged)]).toEqual(['bad', 'bad', 'signature']);
});

test('sound and archive are of the usual kind', () => {
  const samples = pcm16(Float32Array.of(1, -1, 0.5, 2, -3, Number.NaN));
  expect([...new Int16Array(samples.buffer)]).toEqual([32_767, -32_768, 16_383, 32_767, -32_768, 0]);
  expect(new DataView(wavHeader(16_000, 16_000).buffer).getUint32(40, true)).toBe(32_000);
  const entries = [512, 0, 513].map((size) => ({ name: `a/${size}`, bytes: random(size) }));
  const archive = tar(entries, NOW);
  expect(archive).toHaveLength(512 * (2 + 1 + 3 + 2));
  expect(untar(archive)).toEqual(entries);
  expect(() => untar(archive.map((byte, at) => (at === 0 ? 1 : byte)))).toThrow('tar: bad checksum at 0');
});

/** A phone with one recording, and the service that receives it. */
function phone(change: Partial<SendingPorts> = {}) {
  const held = new Map();
  const service = contributions(
    () => ({ invites, secret }),
    () => NOW,
    held,
  );
  const call = async (address: string, init: RequestInit) => {
    const answer = await service(new Request(address, init), new URL(address));
    return { status: answer?.status ?? 0, text: (await answer?.text()) ?? '' };
  };
  const key = random(32);
  const range = { surah: 112, from: 1, to: 4 };
  const stored = {
    unanswered: false,
    meta: {
      id: ID,
      range,
      createdAt: new Date(NOW).toISOString(),
      consent: { version: 'recitation-contribution-v1' },
      audio: { seconds: 12.3 },
    } as unknown as ContributionMeta | null,
  };
  const checked = checkInvite(code, invites, NOW);
  const sending = new ContributionSender({
    service: 'http://service/v1/contribution',
    serviceKey: x25519.getPublicKey(secret),
    random,
    now: () => NOW,
    rest: async () => {},
    invite: () => (checked.ok ? checked.invite : null),
    secretKey: async () => key,
    read: () => stored.meta,
    write: (meta) => {
      stored.meta = meta;
    },
    isUnanswered: () => stored.unanswered,
    setUnanswered: (_, on) => {
      stored.unanswered = on;
    },
    archive: async () => tar([{ name: `${ID}/audio.wav`, bytes: random(900) }], NOW),
    remove: () => {
      stored.meta = null;
    },
    upload: (address, headers, body) => ({
      end: call(address, { method: 'POST', headers, body: body as BodyInit }),
      stop: () => {},
    }),
    request: (address, method, headers) => call(address, { method, headers }),
    notify: () => {},
    ...change,
  });
  return { sending, stored, held };
}

test('a recording is opened by the service alone, once, and taken back by its phone', async () => {
  const { sending, stored, held } = phone();
  const both = await Promise.all([sending.sendContribution(ID), sending.sendContribution(ID)]);
  expect(both).toEqual(Array(2).fill({ kind: 'sent', receipt: 'AAAABB' }));
  expect(held.get(ID).files).toMatchObject([{ name: `${ID}/audio.wav` }]);
  expect(stored).toMatchObject({ unanswered: false, meta: { sent: { receipt: 'AAAABB' } } });
  expect(await sending.deleteContribution(ID)).toBe('deleted');
  expect([held.size, stored.meta]).toEqual([0, null]);
});

test('a withdrawal while the recording is still being sealed sends nothing', async () => {
  let withdrawn: Promise<string> | undefined;
  const rest = async () => {
    withdrawn ??= sending.deleteContribution(ID);
  };
  const { sending, stored, held } = phone({ rest });
  expect(await sending.sendContribution(ID)).toEqual({ kind: 'failed', reason: 'network' });
  expect(await withdrawn).toBe('not-sent');
  expect([held.size, stored.meta]).toEqual([0, null]);
});

test('a withdrawal during the upload wins', async () => {
  let fail = (_: Error) => {};
  const { sending, stored, held } = phone({
    upload: () => ({
      end: new Promise((_, reject) => {
        fail = reject;
      }),
      stop: () => fail(new Error('stopped')),
    }),
  });
  const sent = sending.sendContribution(ID);
  await new Promise((next) => setTimeout(next, 20));
  expect(stored.unanswered).toBe(true);
  expect(await sending.deleteContribution(ID)).toBe('deleted');
  expect(await sent).toEqual({ kind: 'failed', reason: 'network' });
  expect([held.size, stored.meta]).toEqual([0, null]);
});

test.each<[string, Partial<SendingPorts>, string]>([
  ['another phone', { secretKey: async () => random(32) }, 'refused'],
  ['a wrong clock', { now: () => NOW - 601_000 }, 'clock'],
  ['no network', { request: () => Promise.reject(new Error('offline')) }, 'failed'],
])('with %s nothing is deleted, here or there', async (_, change, answer) => {
  const one = phone();
  await one.sending.sendContribution(ID);
  const ports = (one.sending as unknown as { ports: SendingPorts }).ports;
  expect(await new ContributionSender({ ...ports, ...change }).deleteContribution(ID)).toBe(answer);
  expect([one.held.size, one.stored.meta?.id]).toEqual([1, ID]);
});

test('a refusal is told with its reason, and the recording stays', async () => {
  const { sending, stored } = phone({ invite: () => null });
  expect(await sending.sendContribution(ID)).toEqual({ kind: 'failed', reason: 'invite' });
  const broken = phone({
    upload: () => ({ end: Promise.resolve({ status: 500, text: '' }), stop: () => {} }),
  });
  expect(await broken.sending.sendContribution(ID)).toEqual({ kind: 'failed', reason: 'http-500' });
  expect(await broken.sending.deleteContribution(ID)).toBe('not-sent');
  expect(stored.meta).not.toBeNull();
});

test('a recording whose receipt was lost on the way can still be taken back after a later refusal', async () => {
  const { sending, held } = phone();
  const { ports } = sending as unknown as { ports: SendingPorts };
  const { upload } = ports;
  ports.upload = (...sent) => {
    const { end, stop } = upload(...sent);
    return { end: end.then(() => Promise.reject(new Error('no network'))), stop };
  };
  expect(await sending.sendContribution(ID)).toEqual({ kind: 'failed', reason: 'network' });
  ports.upload = () => ({ end: Promise.resolve({ status: 502, text: '' }), stop: () => {} });
  expect(await sending.sendContribution(ID)).toEqual({ kind: 'failed', reason: 'http-502' });
  expect(await sending.deleteContribution(ID)).toBe('deleted');
  expect(held.size).toBe(0);
});
