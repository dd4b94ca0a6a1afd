import { expect, test } from 'vitest';
import { noIqamah } from '@/core/document/masjid-times';
import { type JsonAnswer, lookupMasjidRecord, parseMasjidRecord } from './record';
import { normalizeMasjidUrl } from './web-address';

const now = new Date('2026-03-03T23:30:00Z');
const whole = { vendor: 'feed', fetchedAt: now.toISOString() };

test('of what a site says, valid fields are taken', () => {
  const read = parseMasjidRecord({
    ...whole,
    name: `  ${'Masjid '.repeat(20)}`,
    iqamah: {
      fajr: { mode: 'after', minutes: 20.4 },
      asr: 'soon',
      isha: { mode: 'at', minutes: 1440 },
      noon: 1,
    },
    changes: [
      { from: '2026-03-20', prayer: 'asr', rule: { mode: 'at', minutes: 1020 } },
      { from: 'spring', prayer: 'asr', rule: { mode: 'at', minutes: 1020 } },
      { from: '2026-03-10', prayer: 'asr', rule: { mode: 'at', minutes: 1005 } },
    ],
    jumuah: [{ khutbah: 810 }, { khutbah: 'noon' }, { prayer: 765.2, label: ' Early ' }],
    eidPrayer: 1439.6,
    taraweeh: 1290.4,
    confidence: 'rumour',
    warnings: [1, 'Asr is missing', ...Array(20).fill('x'.repeat(1000))],
    validUntil: { fajr: '2026-03-31', asr: 'never' },
    zone: 'Europe/London; drop',
    script: 'alert(1)',
  });
  expect(read).toMatchObject({
    name: 'Masjid Masjid Masjid Masjid Masjid',
    iqamah: { fajr: { mode: 'after', minutes: 20 }, asr: noIqamah(), isha: noIqamah() },
    jumuah: [
      { khutbah: null, prayer: 765, label: 'Early' },
      { khutbah: 810, prayer: null, label: '' },
    ],
    eidPrayer: null,
    taraweeh: 1290,
    confidence: 'page',
    validUntil: { fajr: '2026-03-31' },
  });
  expect(read?.changes.map(({ from }) => from)).toEqual(['2026-03-10', '2026-03-20']);
  expect(read?.warnings).toHaveLength(10);
  expect(JSON.stringify(read).length).toBeLessThan(3000);
  expect(Object.keys(read ?? {})).not.toContain('zone');
  expect(Object.keys(read ?? {})).not.toContain('script');
});

test('days without an adhan may be missing, but they come in order and end after four months', () => {
  const adhan = ['2026-03-01', '2026-03-03', '2026-03-02', 'x'].map((date) => ({
    date,
    fajr: 300,
    isha: -1,
  }));
  expect(parseMasjidRecord({ ...whole, adhan })?.adhan).toEqual([
    { date: '2026-03-01', fajr: 300 },
    { date: '2026-03-03', fajr: 300 },
  ]);
  const years = Array.from({ length: 1000 }, (_, day) => ({
    date: new Date(Date.UTC(2026, 0, 1 + day)).toISOString().slice(0, 10),
  }));
  expect(parseMasjidRecord({ ...whole, adhan: years })?.adhan).toHaveLength(121);
});

test.each<[string, JsonAnswer, object]>([
  ['nothing but an Eid prayer', { body: { ...whole, eidPrayer: 480 } }, { error: 'nothing-found' }],
  [
    'no date of reading',
    { body: { vendor: 'feed', fetchedAt: 'today', jumuah: [{ prayer: 800 }] } },
    { error: 'network' },
  ],
  [
    'a refusal with its reason',
    { error: 'HTTP 422', body: { error: 'unsupported', message: 'a picture' } },
    { error: 'unsupported', message: 'a picture' },
  ],
  ['a broken gateway', { error: 'HTTP 502', body: null }, { error: 'network', message: 'HTTP 502' }],
  [
    'a timetable under an error',
    { error: 'HTTP 500', body: { ...whole, jumuah: [{ prayer: 800 }] } },
    { error: 'network' },
  ],
  ['nothing', { body: undefined }, { error: 'network', message: 'no answer' }],
])('a lookup answered with %s', async (_, answer, expected) => {
  const asked: string[] = [];
  const getJson = async (address: string) => {
    asked.push(address);
    return answer;
  };
  const result = await lookupMasjidRecord('https://noor.example/a?b=1&c', now, 'Asia/Karachi', getJson);
  expect(result).toMatchObject({ ok: false, ...expected });
  expect(asked[0]).toMatch(/\/v1\/masjid\?url=https%3A%2F%2Fnoor\.example%2Fa%3Fb%3D1%26c&day=2026-03-04$/);
});

test.each([
  ['  noor.example ', 'https://noor.example'],
  ['HTTPS://Noor.example/times', 'HTTPS://Noor.example/times'],
  ['http://noor.example:8080', 'http://noor.example:8080'],
  ['noor', null],
  ['noor.example /x', null],
  ['javascript:alert(1)//a.b', null],
  ['https://me@noor.example', null],
  [`noor.example/${'x'.repeat(280)}`, null], // too long once its scheme stands before it
  ['', null],
])('the address %j is read as %j', (typed, address) => expect(normalizeMasjidUrl(typed)).toBe(address));
