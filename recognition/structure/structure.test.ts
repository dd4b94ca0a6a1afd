import { expect, test } from 'vitest';
import { QuranCorpus } from '../quran/corpus';
import { corpusJson, recited, wordsOf } from '../testing/quran';
import { sessionWithoutModel, speak } from '../testing/speaker';
import { ayahOrderFlags } from './ayah-order';
import { pyRound } from './rounding';
import { StructuralRules } from './rules';

/** As if 67:2 began in another ayah with the sixth word of 67:3. */
const INDEX = { pairs: { '67:2': [[67, 3, 0, 0, 1, 5, 6]] }, ident: [] };

test.each([
  [2.5, 0, 2],
  [3.5, 0, 4],
  [-0.125, 2, -0.12],
  [2.675, 2, 2.67],
  [Infinity, 2, Infinity],
])('%s with %i decimals is %s', (value, digits, rounded) => {
  expect(pyRound(value, digits)).toBe(rounded);
});

test('the rules work without a session', () => {
  const rules = new StructuralRules(new QuranCorpus(corpusJson), INDEX);
  const window = rules.ayahOrderWindow({ surah: 91, ayah: 1, ayahEnd: 5 }, undefined);
  const said = [1, 2, 4, 5].flatMap((ayah, i) =>
    [...recited(91, ayah)].map((sym, at) => ({ sym, frame: 1000 * i + at, t: 40 * i })),
  );
  expect(ayahOrderFlags(rules.ayahOrderCandidate(said, window))).toMatchObject([{ surah: 91, ayah: 3 }]);
  expect(rules.similarVerseCandidates(said, [{ surah: 67, ayah: 2 }], true, 160)).not.toEqual([]);
});

test('an ayah that was left out and a word of its twin are found at the end', async () => {
  const session = sessionWithoutModel(corpusJson, {
    structural: { ayahOrder: true, similarVerse: true, index: INDEX },
  });
  session.setMode('correction');
  const listen = async (...spoken: (string | number)[]) => {
    session.reset();
    await session.feed(speak(...spoken));
    const events = await session.stop();
    return events.flatMap((event) => (event.type === 'correction' ? [event.state.issue] : []));
  };
  session.setExpected(null);
  expect(
    await listen(recited(91, 1), 1, recited(91, 2), 1, recited(91, 4), 1, recited(91, 5), 1),
  ).toMatchObject([{ surah: 91, ayah: 3, kind: 'possible_skipped_ayah', source: 'ayah_order' }]);
  expect(await listen(recited(91, 1), 1, recited(91, 2), 1, recited(91, 3), 1, recited(91, 4), 1)).toEqual(
    [],
  );

  const changed = wordsOf(67, 2).with(0, wordsOf(67, 3)[5]);
  expect(await listen(recited(67, 1), 1, changed.join(''), 1, recited(67, 3))).toMatchObject([
    { surah: 67, ayah: 2, word: 0, kind: 'possible_substitution', source: 'similar_verse' },
  ]);
});
