// Makes the list of verses for the ayah of the day, from the app's own texts, so that they are exactly the same.
import { surahs } from './packages.mjs';
import { uthmani } from './uthmani.mjs';

const THEMES = {
  gratitude: '14:7 16:18 16:78 27:19 31:12 56:68-70 93:11',
  patience: '2:153 2:155-157 3:200 11:115 16:127 20:130 39:10 103:1-3',
  hope: '3:139 12:87 39:53 42:28 65:7 93:3-5 94:5-6',
  family: '16:72 17:23 17:24 30:21 31:14 46:15 66:6',
  prayer: '2:45 2:238 4:103 11:114 17:78 20:14 20:132 29:45 87:14-15',
  mercy: '3:159 6:54 7:156 9:128 10:58 21:107 24:22 35:2',
  reliance: '3:160 3:173 9:51 11:56 14:12 25:58 33:3 64:13 65:3',
  character: '3:134 5:8 16:90 25:63 31:18 41:34 49:11 49:12 49:13',
  remembrance: '2:152 2:186 3:191 7:205 13:28 24:37 33:41',
  supplication: '2:201 2:286 3:8 7:23 18:10 21:87 25:74 28:24 40:60',
  tawhid: '2:163 2:255 3:18 6:103 24:35 42:11 57:3 59:22',
};

/** Verses only for a season, and the other uses of verses from the themes. */
const SPECIAL = [
  ['2:183', 'fasting', 'ramadan'],
  ['97:1-5', 'fasting', 'ramadan'],
  ['62:9', 'jumuah', 'jumuah'],
  ['33:56', 'salawat', 'jumuah'],
];
const ALSO = { '2:186': ['ramadan'] };

export function documents() {
  const arabic = uthmani();
  const verse = (ref, theme, tags) => {
    const [surah, from, to = from] = ref.split(/[:-]/).map(Number);
    const own = (texts) => texts.slice(from - 1, to);
    const translation = own(surahs[surah - 1].verses.map(({ text }) => text));
    return { ref, surah, from, to, theme, tags, arabic: own(arabic[surah - 1]), translation };
  };
  const verses = inTurn(
    Object.entries(THEMES).map(([theme, refs]) => refs.split(' ').map((ref) => [ref, theme])),
  );
  return {
    'verses.json': [
      ...verses.map(([ref, theme]) => verse(ref, theme, ['ayah', ...(ALSO[ref] ?? [])])),
      ...SPECIAL.map(([ref, theme, tag]) => verse(ref, theme, [tag])),
    ],
  };
}

/** Alternates between the themes, so that each day has another one. */
const inTurn = (lists) =>
  Array.from({ length: Math.max(...lists.map((list) => list.length)) }, (_, at) =>
    lists.flatMap((list) => (list[at] ? [list[at]] : [])),
  ).flat();
