import { expect, test } from 'vitest';
import { createI18n } from '@/core/text/i18n';
import { type TvSnapshot, tvLines } from './tv-lines';

const i18n = createI18n('en-GB', undefined, { clock: '24' });
const tv: TvSnapshot = {
  tv: 'a1',
  name: 'Hall',
  via: 'lan',
  seenAt: null,
  state: { name: 'Living room', screen: 'prayers' },
};
const line = (changes: Partial<TvSnapshot>) => tvLines([{ ...tv, ...changes }], i18n, (id) => `the ${id}`)[0];
const doing = (now: object) => line({ state: { screen: 'quran', ...now } }).detail;

test('tells what each TV shows', () => {
  expect(line({})).toEqual({ name: 'Living room', detail: 'Showing the prayers', on: true });
  expect(line({ via: 'mailbox' }).on).toBe(true);
  expect(doing({ quran: { playing: true } })).toBe('Playing Qur’an');
  expect(doing({ quran: { playing: true }, adhan: { prayer: 'asr' } })).toBe('Adhan · Asr');
  expect(doing({ quran: { playing: false }, adhan: null })).toBe('Showing the quran');
});

test('a TV that is away tells when it was last seen', () => {
  const seenAt = new Date(2026, 2, 3, 7, 5).toISOString();
  expect(line({ via: 'none', seenAt })).toEqual({
    name: 'Living room',
    detail: 'Last seen 07:05',
    on: false,
  });
  expect(line({ state: null })).toEqual({ name: 'Hall', detail: 'Away', on: false });
  expect(line({ state: null, name: '' }).name).toBe('a1');
});
