import { expect, test } from 'vitest';
import { createI18n } from '@/core/text/i18n';
import { tvLines } from './home-lines';
import type { TvState } from './messages';
import type { TvPairing } from './pairing';
import { NO_CONTACT, type TvView } from './status';

const i18n = createI18n('en-GB', undefined, { clock: '24' });
const now = new Date(2026, 2, 3, 12);
const pairing = { tv: 'a1', name: 'Hall' } as TvPairing;
const stateOf = (state: Partial<TvState>) => ({ name: 'Living room', screen: 'prayer', ...state }) as TvState;
const line = (changes: Partial<TvView>) =>
  tvLines([{ ...NO_CONTACT, pairing, via: 'lan', state: stateOf({}), ...changes }], now, i18n)[0];
const doing = (state: Partial<TvState>) => line({ state: stateOf(state) }).detail;
const playing = { playing: true, surah: 18, ayah: 1 };

test('tells what each TV shows', () => {
  expect(line({})).toEqual({ name: 'Living room', detail: 'Showing Prayer Mode', on: true });
  expect(line({ via: 'mailbox', seenAt: now.toISOString() }).on).toBe(true);
  expect(doing({ quran: playing })).toBe('Playing Qur’an');
  expect(doing({ quran: playing, adhan: { prayer: 'asr' } })).toBe('Adhan · Asr');
  expect(doing({ quran: { ...playing, playing: false }, adhan: null, screen: 'news' })).toBe('Showing news');
});

test('a TV that is away tells when it was last seen', () => {
  const seenAt = new Date(2026, 2, 3, 7, 5).toISOString();
  const away = { name: 'Living room', detail: 'Last seen 07:05', on: false };
  expect(line({ via: 'none', seenAt })).toEqual(away);
  expect(line({ via: 'mailbox', seenAt })).toEqual(away);
  expect(line({ seenAt, state: stateOf({ visible: false }) })).toEqual(away);
  expect(line({ state: null })).toEqual({ name: 'Hall', detail: 'Away', on: false });
  expect(line({ state: null, pairing: { ...pairing, name: '' } }).name).toBe('a1');
});
