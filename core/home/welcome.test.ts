import { expect, test } from 'vitest';
import { createI18n } from '@/core/text/i18n';
import { welcomeView } from './welcome';

test('a new user is greeted with the opening of a verse, as the reader has it', () => {
  const { arabic, ...told } = welcomeView(createI18n());
  expect(told).toEqual({ meaning: '“And establish prayer”', reference: 'Surah Hud 11:114' });
  const { surahs } = require('../../data/built/layers/ar.json') as { surahs: string[][] };
  expect(surahs[10][113].split(' ').slice(0, 2).join(' ')).toBe(arabic);
});
