import { expect, test } from 'vitest';
import { foldName, slips, soundKey } from './names';
import { carSearchIndex, findJuz, findSurahs, searchQuran } from './search';
import { SURAHS } from './surahs';
import { juzOf } from './units';

/** "2:255", "p12 2:77" or "j3 2:253", then the surahs. */
function found(typed: string) {
  const { goes, surahs } = searchQuran(typed);
  const jumps = goes.map(({ kind, surah, ayah, page, juz }) => {
    const unit = { ayah: '', page: `p${page} `, juz: `j${juz} ` }[kind];
    return `${unit}${surah}:${ayah}`;
  });
  return [...jumps, ...surahs];
}

test.each([
  [['2:255', '2.255', '2 255', 'surah 2:255', '٢:٢٥٥', '۲:۲۵۵'], ['2:255']],
  [['2:300', '115:1', 'pg 605', 'juz 31', 'juz 0', '0', 'surah', ' ', 'xyzzy'], []],
  [['surah 2'], [2, 20, 21, 22, 23, 24, 25, 26, 27, 28, 29]],
  [['p 12', 'P.12', 'page12', 'pg 12'], ['p12 2:77']],
  [['safhah 3'], ['p3 2:6']],
  [['juz 3', 'j3'], ['j3 2:253']],
  [['juz 15'], ['j15 17:1']],
  [['juz30', 'para 30', 'sipara 30'], ['j30 78:1']],
  [['juzz 5'], ['j5 4:24']],
  [['12'], ['p12 2:77', 12]],
  [['5'], ['p5 2:25', 5, 50, 51, 52, 53, 54, 55, 56, 57, 58, 59]],
  [['300'], ['p300 18:54']],
  [
    ['kahf 10', 'surah kahf 10'],
    ['18:10', 18],
  ],
  [
    ['al-mulk 3', 'mulk:3'],
    ['67:3', 67],
  ],
  [['mulk', 'al-mulk', 'surat al-mulk', 'الملك', 'tabarak'], [67]],
  [['kafiroon', 'kafirun'], [109]],
  [['yasin', 'yaseen', 'Ya-Sin'], [36]],
  [['fatihah', 'alhamd', 'الفاتحة', 'ٱلْفَاتِحَة'], [1]],
  [['baqara', 'Al-Baqarah', 'bakara'], [2]],
  [['kahaf'], [18]],
  [['nas'], [114, 110, 94]],
  [['الاعراف', 'الأعراف'], [7]],
  [['يس', 'يسٓ', 'سورة يس'], [36]],
  [['ayatul kursi', 'Ayat al-Kursi', 'آية الكرسي'], ['2:255']],
])('%j', (queries, places) => {
  for (const typed of queries) expect([typed, ...found(typed)]).toEqual([typed, ...places]);
});

test('a juz by its name, and by a surah in it', () => {
  expect([found('juz amma')[0], found('juzz amma')[0]]).toEqual(['j30 78:1', 'j30 78:1']);
  const juz = (typed: string) => findJuz(typed, (surah) => juzOf(surah, 1));
  expect(juz('3')).toEqual([3, 30]);
  expect(juz('amma')[0]).toBe(30);
  expect(juz('yasin')).toEqual([22]);
  expect(juz('juz')).toEqual([]);
});

test('every surah is found first by each of its own names', () => {
  for (const { number, name, arabic } of SURAHS) {
    expect([name, findSurahs(name)[0]]).toEqual([name, number]);
    expect(findSurahs(arabic)).toContain(number);
    const short = arabic.split(' ').slice(1).join(' ');
    if (foldName(short).length > 2)
      expect([short, findSurahs(short).includes(number)]).toEqual([short, true]);
  }
  expect(carSearchIndex()[35].names[0].key).toBe(soundKey('yaseen'));
});

test.each([
  ['cow', 2],
  ['the women', 4],
  ["An'am", 6],
  ['jonah', 10],
  ['الحج', 22],
  ['jumma', 62],
])('%s is surah %i before all others', (typed, number) => expect(findSurahs(typed)[0]).toBe(number));

test('slips are counted no further than asked', () => {
  expect([slips('kahf', 'kahaf', 1), slips('kahf', 'kehif', 1), slips('kahf', 'kahf', 0)]).toEqual([1, 2, 0]);
  expect(slips('a', 'abcdef', 2)).toBe(3);
  expect(soundKey('Al-Faatiha')).toBe('alfatiha');
});
