import { expect, test } from 'vitest';
import { defaultSettings } from '@/core/document/document';
import { fakeAudio } from '@/core/player/fake-audio';
import type { HifzEar } from './messages';
import type { TvPairing } from './pairing';
import { RecitationOnTv } from './recitation-on-tv';
import { seal, unseal } from './seal';

const pairing = (tv: string, pairedAt: string): TvPairing => ({
  tv: tv.repeat(16),
  secret: tv.repeat(32),
  name: tv,
  ip: `192.168.1.${tv}`,
  mac: '',
  pairedAt,
});
const [first, later] = [pairing('1', '2026-01-01'), pairing('2', '2026-01-02')];

/** A phone and its TVs, each with its capabilities. A TV that isn't listed is off. */
function home(capabilities: Record<string, readonly string[] | undefined>) {
  const { timers, now, advance } = fakeAudio(() => 0);
  const shown: string[] = [];
  const ear = new RecitationOnTv({
    timers,
    now,
    onTargetChange: () => {},
    openSocket: (address, on) => {
      const own = [first, later].find(({ ip }) => address.includes(ip)) ?? first;
      if (!(own.name in capabilities)) {
        timers.set(on.closed, 1);
        return { send: () => {}, close: () => {} };
      }
      timers.set(on.open, 1);
      return {
        close: () => {},
        send: (frame) => {
          const opened = unseal(own, JSON.parse(frame).params.data, now(), new Set());
          const body = (opened.ok && opened.body) as { type: string; ear: HifzEar | null };
          if (body.type === 'hifz') shown.push(`${own.name}@${now()} ${body.ear?.seconds ?? 'nobody'}`);
          const state = { settings: defaultSettings(), revision: '', capabilities: capabilities[own.name] };
          const data = seal(own, { type: 'state', state }, now());
          timers.set(() => on.message(JSON.stringify({ event: 'velmo', data })), 1);
        },
      };
    },
  });
  const hear = (ayah: number, more: Partial<HifzEar> = {}) =>
    ear.send({
      surah: 2,
      from: 1,
      to: 5,
      ayah,
      last: null,
      clean: 0,
      prompted: 0,
      corrected: 0,
      heard: 0,
      total: 9,
      seconds: now(),
      ...more,
    });
  return { ear, hear, advance, shown };
}

test('the TV that was paired last shows each new ayah at once, and how it goes on now and then', () => {
  const { ear, hear, advance, shown } = home({ 1: ['hifz-ear'], 2: undefined });
  ear.follow([later, first]);
  hear(1);
  expect(shown).toEqual([]); // no TV has answered yet
  advance(1000);
  for (let i = 0; i < 8; i++, advance(300)) hear(1); // 1000, 1300 … 3100
  hear(2);
  advance(100);
  hear(2, { last: { ayah: 1, mark: 'clean', words: '' } });
  hear(5, { ended: true });
  ear.close();
  expect(shown).toEqual(['2@1200 1000', '2@2400 2200', '2@3400 3400', '2@3500 3500', '2@3500 3500']);
});

test('a TV that is off or can’t show it gets nothing, and is tried again; closing ends the recitation on the TV', () => {
  const can: Parameters<typeof home>[0] = { 1: ['patch'] };
  const { ear, hear, advance, shown } = home(can);
  ear.follow([first, later]);
  advance(9000);
  hear(1);
  can[2] = ['hifz-ear'];
  advance(1100);
  hear(2);
  ear.stopLooking();
  ear.close();
  expect(shown).toEqual(['2@10100 10100', '2@10100 nobody']);
});
