import { ayahWords } from '@/core/quran/units';
import { expect, test } from './kit';
import { hearSurah, openRecitation, wordLags } from './recitation';

const IKHLAS = 112;
const WORDS = [1, 2, 3, 4].reduce((sum, ayah) => sum + ayahWords(IKHLAS, ayah), 0);

for (const rate of [0.75, 1.5] as const) {
  test(`at speed ${rate} each word lights up as it is heard`, async ({ page, house }) => {
    await openRecitation(page, house.address);
    await hearSurah(page, IKHLAS, rate);
    const lags = await wordLags(page, IKHLAS);
    expect(lags).toHaveLength(WORDS);
    expect(Math.max(...lags.map(Math.abs))).toBeLessThan(100);
  });
}
