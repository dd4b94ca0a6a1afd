import assert from 'node:assert/strict';
import { surahs } from './packages.mjs';

// Makes the table of the surahs.

export function documents() {
  const rows = surahs.map((surah) => ({
    number: surah.number,
    name: surah.transliteration.replace("'", '’'),
    arabic: `سُورَةُ ${surah.name}`,
    meaning: surah.translation,
    revelation: surah.revelation_type,
    ayahs: surah.total_verses,
  }));
  assert.equal(
    rows.reduce((sum, row) => sum + row.ayahs, 0),
    6236,
  );
  assert.equal(rows.filter((row) => row.revelation === 'Medinan').length, 28);
  return { 'surahs.json': rows };
}
