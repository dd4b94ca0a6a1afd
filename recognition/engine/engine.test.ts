import { expect, test } from 'vitest';
import { ISTIADHA } from '../quran/preambles';
import { encodePhonemes } from '../sound/spelling';
import { TOKENS } from '../sound/tokens';
import { corpus, index, recited } from '../testing/quran';
import { RecitationEngine } from './engine';

/** Feeds sounds in steps of a run of the model; a number is so many frames of silence. */
function follow(engine: RecitationEngine, ...heard: (string | number)[]) {
  const told: string[] = [];
  let frame = 0;
  const step = (syms: readonly string[]) => {
    const tokens = syms.map((sym, i) => ({ sym, frame: frame + 4 * i, margin: 0.9 }));
    frame += 12;
    for (const event of engine.feed(tokens, frame)) {
      if (event.type === 'cursor' || event.type === 'verdicts') continue;
      const place = event.type === 'located' ? ` ${event.surah}:${event.ayah}:${event.word}` : '';
      told.push(event.type + (event.type === 'idle' ? ` ${event.reason}` : place));
    }
  };
  for (const one of heard) {
    if (typeof one === 'number') for (let silent = 0; silent < one; silent += 12) step([]);
    else {
      const sounds = (encodePhonemes(one) ?? []).map((id) => TOKENS[id]);
      for (let at = 0; at < sounds.length; at += 3) step(sounds.slice(at, at + 3));
    }
  }
  return told;
}

const newEngine = () => new RecitationEngine(corpus, index);
const GIBBERISH = 'ظظَخُخُغِضُشِقظَثُزِذَ'.repeat(12);

test("reports once that it can't find the place", () => {
  expect(follow(newEngine(), GIBBERISH, 800)).toEqual(['locateFailed']);
});

test('silence is reported every eight seconds', () => {
  expect(follow(newEngine(), recited(36, 1, 5), 450)).toEqual([
    'located 36:1:0',
    'idle silent',
    'idle silent',
  ]);
});

test("a reciter who can't be followed is lost, and later idle, unless the surah is certain", () => {
  expect(follow(newEngine(), recited(36, 1, 5), GIBBERISH).slice(0, 3)).toEqual([
    'located 36:1:0',
    'lost',
    'idle lost',
  ]);
  const certain = newEngine();
  certain.setStayOnSurah(true);
  expect(follow(certain, recited(36, 1, 5), GIBBERISH)).not.toContain('idle lost');
});

test('an expected passage is found from its first word, after the preambles, and nothing else is', () => {
  const checking = () => {
    const engine = newEngine();
    engine.setCorrection(true);
    engine.setExpected({ surah: 36, ayah: 13, ayahEnd: 20 });
    return engine;
  };
  expect(follow(checking(), ISTIADHA, recited(1, 1), recited(36, 13, 14))).toEqual(['located 36:13:0']);
  const misheard = 'ءَعُذُدِللَااهِمِششَييطَمِررَجِۦۦ' + 'دِسمِللَااهِررَحمَاانِررَحِۦۦم';
  expect(follow(checking(), misheard, recited(36, 13, 14))).toEqual(['located 36:13:0']);
  const longer = ISTIADHA.replace('مِنَ', 'سسَمِۦۦعِلعَلِۦۦمِمِنَ');
  expect(follow(checking(), longer, recited(36, 13, 14))).toEqual(['located 36:13:0']);
  const begunAgain = [recited(36, 13, 14), 24, ISTIADHA, 48, recited(1, 1), 96, recited(36, 13, 14)];
  expect(follow(checking(), ...begunAgain)).not.toContain('idle silent');
  const again = checking();
  follow(again, recited(36, 13));
  again.startSearch();
  expect(follow(again, recited(67, 1, 4))).not.toContain('located 67:1:0');
});

test('while checking, a reciter found inside an ayah is followed from its start', () => {
  const late = GIBBERISH.slice(0, 24) + recited(2, 282).slice(150, 260);
  expect(follow(newEngine(), late)[0]).toMatch(/^located 2:282:[1-9]/);
  const checking = newEngine();
  checking.setCorrection(true);
  expect(follow(checking, late)[0]).toBe('located 2:282:0');
});

test("a restarted frame count doesn't look like silence", () => {
  const engine = newEngine();
  follow(engine, recited(36, 1, 5));
  expect(engine.feed([], 5)).toEqual([]);
  expect(() => engine.track(36, 1, 99)).toThrow('out of range');
});
